/*
 * Declares the static call by which client code requests a tip.
 */
namespace Orrin.Client.Ui;

/// <summary>Floating tips.</summary>
public static partial class SystemText
{
    public static void ShowNoneSystemText(string content, bool isSystem = false) => Unbuilt.Here();
}
