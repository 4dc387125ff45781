namespace Orrin.Client.Features.Achievements;

/// <summary>The ranks of players, and their names in each nation.</summary>
public static class Peerage
{
    /// <summary>The number of levels, including 0 for players without a rank.</summary>
    public static int rankMaxCnt => TemplateManager.GetTemplateData<RankClientData>()?.GetAll().Count() ?? 0;

    public static RankClient? GetRankClientByLv(int lv) => TemplateManager.GetTemplateData<RankClientData>()?.Find(lv);

    /// <summary>The key of a rank's name in a nation; null when there is no such rank.</summary>
    public static string? GetRankName(int camp, int lv) => GetRankClientByLv(lv) is { } rank ? camp == 1 ? rank.Name1 : rank.Name2 : null;

    /// <summary>The sprite behind a rank's name in a nation.</summary>
    public static string? GetRankBack(int camp, int lv) => GetRankClientByLv(lv) is { } rank ? camp == 1 ? rank.Back1 : rank.Back2 : null;

    /// <inheritdoc cref="GetRankName(int, int)"/>
    public static string? GetRankName(CGameObject? obj, int lv) => obj is null ? null : GetRankName(obj.Nation, lv);

    /// <inheritdoc cref="GetRankBack(int, int)"/>
    public static string? GetRankBack(CGameObject? obj, int lv) => obj is null ? null : GetRankBack(obj.Nation, lv);

    /// <summary>The name that players see; empty if there is no such rank.</summary>
    public static string NameOf(int camp, int lv) =>
        GetRankName(camp, lv) is { Length: > 0 } name ? TextManager.GetNameString(name) ?? "" : "";
}
