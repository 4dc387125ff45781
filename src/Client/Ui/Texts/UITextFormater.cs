namespace Orrin.Client.Ui;

/// <summary>Writes the value of a counter.</summary>
public class UITextFormater
{
    public virtual string FormatString(long value) => value.ToString();
}
