namespace Orrin.Client.Features.Achievements;

/// <summary>The ranks that players rise to, and what each nation calls them.</summary>
public static class Peerage
{
    /// <summary>The highest rank.</summary>
    public static int rankMaxCnt { get; set; } = 74;

    public static RankClient? GetRankClientByLv(int lv) => lv >= 0 && lv <= rankMaxCnt ? TemplateManager.GetTemplateData<RankClientData>()?.Find(lv) : null;

    /// <summary>The key of a rank's name in the object's nation; null when there is no such rank.</summary>
    public static string? GetRankName(CGameObject? obj, int lv) => obj is null ? null : obj.Nation == 1 ? GetRankClientByLv(lv)?.Name1 : GetRankClientByLv(lv)?.Name2;

    /// <summary>The sprite behind a rank's name in the object's nation.</summary>
    public static string? GetRankBack(CGameObject? obj, int lv) => obj is null ? null : obj.Nation == 1 ? GetRankClientByLv(lv)?.Back1 : GetRankClientByLv(lv)?.Back2;
}
