namespace Orrin.Client.Ui;

/// <summary>Lets the text on its node say which key does something, also after the player chose another key or layout.</summary>
public sealed class KeyLabel : Component
{
    /// <summary>The name of a <see cref="GameKey"/>, or of several.</summary>
    public string Of { get; set; } = "";

    protected override void OnFirstFrame()
    {
        GameKey.Changed.Add(this, _ => Show());
        World.Input.Relabelled.Add(this, _ => Show());
        Show();
    }

    private void Show() =>
        Node.GetComponent<Text>()!.Content = string.Join(' ', Of.Split(' ').Select(static name => GameKey.Named(name)?.Label ?? "?"));
}
