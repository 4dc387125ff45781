namespace Orrin.Client.Ui;

/// <summary>
/// Enter never presses the button on its node. It spends, gives away or decides something at once, where the key may have been meant for
/// something else: the window has come by itself, or stays open for more of the same.
/// </summary>
public sealed class ByHand : Component;
