namespace Orrin.Client.Quests.Links;

/// <summary>
/// How links lead to a function that doesn't just open its window. The function declares it in a static field of a class of its own, as
/// <see cref="Features.SkillPanel.Links"/> is, and nothing else names it.
/// </summary>
/// <param name="key">What <see cref="FuncRecTpl.UIPanel"/> calls it.</param>
/// <param name="whyClosed">Tells the player why he can't go there yet; null when he can.</param>
public sealed class LinkTarget(string key, Action<Link> lead, Func<Link, string?>? whyClosed = null)
{
    private static Dictionary<string, LinkTarget>? s_all;

    public static IReadOnlyDictionary<string, LinkTarget> All =>
        s_all ??= Declared.All<LinkTarget>().ToDictionary(static target => target.Key);

    public string Key { get; } = key;

    public static LinkTarget? Find(string key) => All.GetValueOrDefault(key);

    public string? WhyClosed(Link link) => whyClosed?.Invoke(link);

    public void Lead(Link link) => lead(link);
}
