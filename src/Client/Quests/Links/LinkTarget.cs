namespace Orrin.Client.Quests.Links;

/// <summary>
/// The target of links to a function, if they do more than open its window. The function declares it in a static field of its own class, as
/// <see cref="Features.SkillPanel.Links"/> is. It needn't be registered anywhere.
/// </summary>
/// <param name="key">Its value in <see cref="FuncRecTpl.UIPanel"/>.</param>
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
