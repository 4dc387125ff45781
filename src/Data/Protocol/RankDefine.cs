/*
 * Gives each ranking list its name in messages and describes how the cells of its rows are laid
 * out. CellsOf looks the list up in s_cells, falls back to DefaultCells, and splits the layout at
 * the spaces, so a cell's position in the string is its position in the row.
 */
namespace Orrin.Data.Protocol;

/// <summary>The ranking lists, by their names in messages.</summary>
public static class RankDefine
{
    public const string REVENGE_ARENA_RANK = "revenge_arena_rank_list";
    public const string PLAYER_LEVEL_RANK = "player_level_rank_list";
    public const string PLAYER_FIGHT_POWER_RANK = "player_fight_power_rank_list";
    /// <summary>
    /// Has no "_list" at the end, unlike the other names, so names cannot be composed by a pattern.
    /// </summary>
    public const string PLAYER_CHARM_RANK = "player_charm_rank";
    public const string ARENA_RANK = "arena_rank_list";
    public const string WORLD_TOWER_RANK = "world_tower_rank_list";
    public const string PEERAGE_RANK = "peerage_rank_list";
    public const string PLAYER_RED_PACKET_RANK = "player_red_packet_rank_list";
    public const string PET_RANK = "pet_rank_list";
    public const string GUILD_FIGHT_POWER_RANK = "guild_fight_power_rank_list";
    public const string TRADE_SILVER_RANK = "trade_silver_rank_list";
    public const string ACHIEVEMENT_RANK = "achievement_rank_list";
    public const string WEEKLY_SCORE_RANK = "weekly_score_rank_list";
    public const string GUILD_WEEKLY_SCORE_RANK = "guild_weekly_score_rank_list";
    public const string QUEST_TYPE_OFFER = "quest_type_offer_list";
    public const string QUEST_TYPE_ETA = "quest_type_ETA_list";

    /// <summary>
    /// Serves the level and red packet lists, which have no entry in s_cells, and also unknown
    /// names, which raise no error. Splitting gives seven cells: score has index 4, the dash 5 and
    /// vip 6.
    /// </summary>
    private const string DefaultCells = "name job sex nation score - vip";

    /// <summary>
    /// A dash is a cell too and keeps the later ones in place: in the charm layout it holds index
    /// 4, so score is found at 5. Removing a dash would shift the cells after it.
    /// </summary>
    private static readonly Dictionary<string, string> s_cells = new()
    {
        [PLAYER_FIGHT_POWER_RANK] = "name job sex nation score - - - vip",
        [PLAYER_CHARM_RANK] = "name job sex nation - score vip",
        [TRADE_SILVER_RANK] = "name job sex nation - silver vip",
        [ACHIEVEMENT_RANK] = "name job sex nation online score vip",
        [REVENGE_ARENA_RANK] = "name score job sex nation vip",
        [WORLD_TOWER_RANK] = "name score sex job nation vip",
        [PEERAGE_RANK] = "name score sex job nation vip",
        [QUEST_TYPE_OFFER] = "name score sex job nation vip",
        [QUEST_TYPE_ETA] = "name long sex job nation vip",
        [WEEKLY_SCORE_RANK] = "name float sex job nation vip",
        [ARENA_RANK] = "name job sex nation power - level state cloth weapon - model flag uid vip",
        [PET_RANK] = "partner score name",
        [GUILD_FIGHT_POWER_RANK] = "name score nation icon short",
        [GUILD_WEEKLY_SCORE_RANK] = "name level float nation short icon",
    };

    /// <summary>
    /// Compares exactly, including case; null gives false.
    /// </summary>
    public static bool IsOfGuilds(string list) => list is GUILD_FIGHT_POWER_RANK or GUILD_WEEKLY_SCORE_RANK;

    /// <summary>The names of a row's cells. They follow its ranks in the whole list and in the requested nation or career.</summary>
    public static string[] CellsOf(string list) => s_cells.GetValueOrDefault(list, DefaultCells).Split(' ');
}
