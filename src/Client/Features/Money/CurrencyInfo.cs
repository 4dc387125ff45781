using CapitalType = Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Features.Money;

/// <summary>All that the game knows of a currency, but for how much the player has of it.</summary>
/// <param name="Item">The item that stands for it in awards and exchanges; empty if none does.</param>
/// <param name="Hint">The item whose window tells who is short of it where there is more; empty without one.</param>
/// <param name="Icon">Its picture beside amounts; empty without one.</param>
/// <param name="Tip">The text for who is short of it; one without is never offered.</param>
/// <param name="CanBeExchanged">The player can get more of it for another currency.</param>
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
