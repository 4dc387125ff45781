namespace Orrin.Client.Features.Social;

/// <summary>Something that can be done with a player.</summary>
public sealed record SystemBtnItem(string name, Action fun)
{
    /// <param name="key">Of the label's text.</param>
    public static SystemBtnItem Of(string key, Action fun) => new(TextManager.GetUIString(key), fun);
}
