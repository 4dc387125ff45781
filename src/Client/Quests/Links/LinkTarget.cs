namespace Orrin.Client.Quests.Links;

/// <summary>
/// The target of links that do more than open a window by its name. It is declared in a static field, as
/// <see cref="Features.SkillPanel.Links"/> is, and needn't be registered anywhere.
/// </summary>
/// <param name="key">The name that links give, often that of a window. For an activity, "Activity" and its id.</param>
/// <param name="lockReason">Returns why the player can't go there yet, or null.</param>
public sealed class LinkTarget(string key, Action<Link> lead, Func<Link, string?>? lockReason = null)
{
    private static Dictionary<string, LinkTarget>? s_all;

    public static IReadOnlyDictionary<string, LinkTarget> All =>
        s_all ??= StaticFields.ValuesOf<LinkTarget>().ToDictionary(static target => target.Key);

    public string Key { get; } = key;

    public static LinkTarget? Find(string key) => All.GetValueOrDefault(key);

    public string? LockReasonOf(Link link) => lockReason?.Invoke(link);

    public void Lead(Link link) => lead(link);
}
