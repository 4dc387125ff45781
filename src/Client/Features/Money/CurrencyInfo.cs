using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Money;

/// <summary>How a currency is shown, and how players get more of it.</summary>
/// <param name="Item">The item that represents it in awards and exchanges; empty if there is none.</param>
/// <param name="Hint">The item whose window shows where to get more; empty if there is none.</param>
/// <param name="Icon">The icon next to amounts; may be empty.</param>
/// <param name="Tip">The text for a player who has too little; may be empty.</param>
/// <param name="CanBeExchanged">Whether the player can exchange another currency for it.</param>
public sealed record CurrencyInfo(
    CapitalType Type, string Item = "", string Hint = "", string Icon = "", string Tip = "", bool CanBeExchanged = false)
{
    public static IReadOnlyDictionary<CapitalType, CurrencyInfo> All { get; } = new CurrencyInfo[]
    {
        new(CapitalType.CAPITAL_COPPER,
            "CapitalCopper", Hint: "CapitalCopper", Icon: "buff_tongqian01", Tip: "ui_form_guild_20", CanBeExchanged: true),
        new(CapitalType.CAPITAL_Gold, "CapitalSilver", Tip: "ui_form_nation_official_module_35"),
        new(CapitalType.CAPITAL_SMELT, "CapitalSmelt"),
        new(CapitalType.CAPITAL_PUBLIC_OFFICE, "CapitalExploit"),
        new(CapitalType.CAPITAL_BATTLE_SOUL,
            "CapitalBattleSoul", Hint: "CapitalBattleSoul", Icon: "money_04", Tip: "sys_shop_battle_soul_not_enough"),
        new(CapitalType.CAPITAL_HONOR, "CapitalBattleHonor", Hint: "CapitalExploit", Icon: "money_05"),
        new(CapitalType.CAPITAL_CHIVALRY,
            "CapitalChivalry", Hint: "CapitalChivalry", Icon: "money_14", Tip: "sys_shop_chivalry_not_enough"),
        new(CapitalType.CAPITAL_TRADE_SILVER, "CapitalTradeSilver", Icon: "money_16", Tip: "sys_secret_scene_22", CanBeExchanged: true),
        new(CapitalType.CAPITAL_CAMPVALUE,
            "CapitalCampvalue", Hint: "CapitalCampvalue", Icon: "money_18", Tip: "sys_shop_campvalue_not_enough"),
        new(CapitalType.CAPITAL_WISH, Hint: "CapitalWishScore", Icon: "money_19", Tip: "sys_shop_honor_not_enough"),
        new(CapitalType.CAPITAL_GUILD_CURRENCY, "CapitalGuild", Hint: "CapitalGuild", Tip: "sys_shop_guild_not_enough"),
        new(CapitalType.CAPITAL_BIND_GOLD),
    }.ToDictionary(static currency => currency.Type);
}
