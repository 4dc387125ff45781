namespace Orrin.Client.Ui;

/// <summary>Shows the key for a function in the text on the same node. Follows changes of the key and of the keyboard layout.</summary>
public sealed class KeyLabel : Component
{
    /// <summary>The name of a <see cref="GameKey"/>, or several with spaces between them.</summary>
    public string Of { get; set; } = "";

    protected override void OnFirstFrame()
    {
        GameKey.Changed.Add(this, _ => Show());
        World.Input.KeyboardLayoutChanged.Add(this, _ => Show());
        Show();
    }

    private void Show() =>
        Node.GetComponent<Text>()!.Content = string.Join(' ', Of.Split(' ').Select(static name => GameKey.Find(name)?.Label ?? "?"));
}
