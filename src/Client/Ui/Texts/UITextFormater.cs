namespace Orrin.Client.Ui;

/// <summary>Converts the value of a counter to a text.</summary>
public class UITextFormater
{
    public virtual string FormatString(long value) => value.ToString();
}
