namespace Orrin.Client.Ui;

/// <summary>
/// Marks a button that Enter doesn't press, because it spends, gives away or decides something at once. The player might press Enter for
/// another reason: the window may have just opened by itself, or may stay open after the first press.
/// </summary>
public sealed class ByHand : Component;
