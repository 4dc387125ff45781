using Orrin.Data.Protocol;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>The money of a player, in all currencies.</summary>
public sealed class Purse : IFeature
{
    private const string Table = DataViewRecordNameDefine.MoneyDataRecordId;
    private const int TypeColumn = 1;
    private const int AmountColumn = 2;
    private const string NoGold = "ui_form_nation_official_module_35";

    private static readonly (Currency Currency, long Amount)[] s_startAmounts =
    [
        (Currency.Copper, 20_000), (Currency.Gold, 500), (Currency.Smelt, 200), (Currency.Merit, 100), (Currency.BattleSoul, 100),
        (Currency.Honour, 0), (Currency.Chivalry, 100), (Currency.TradeSilver, 1_000), (Currency.Camp, 0), (Currency.Wish, 0),
        (Currency.Guild, 0), (Currency.BindGold, 100),
    ];

    /// <summary>How tables name the currencies.</summary>
    private static readonly Dictionary<string, Currency> s_currencyNames = new()
    {
        ["CapitalCopper"] = Currency.Copper, ["CapitalSilver"] = Currency.Gold, ["CapitalSmelt"] = Currency.Smelt,
        ["CapitalExploit"] = Currency.Merit,
        ["CapitalBattleSoul"] = Currency.BattleSoul, ["CapitalBattleHonor"] = Currency.BattleSoul, ["CapitalChivalry"] = Currency.Chivalry,
        ["CapitalTradeSilver"] = Currency.TradeSilver, ["CapitalCampvalue"] = Currency.Camp, ["CapitalGuild"] = Currency.Guild,
        ["CapitalWishScore"] = Currency.Wish, ["CapitalBindGold"] = Currency.BindGold,
    };

    /// <summary>The keys of the texts that say what a player has gained. The other currencies have none.</summary>
    private static readonly Dictionary<Currency, string> s_gainTexts = new()
    {
        [Currency.Copper] = "sys_add_copper", [Currency.Gold] = "sys_add_silver", [Currency.Smelt] = "sys_add_smelt",
        [Currency.Merit] = "sys_add_public_office",
        [Currency.BattleSoul] = "sys_add_battle_soul", [Currency.Chivalry] = "sys_add_chivalry",
        [Currency.TradeSilver] = "sys_add_trade_silver",
        [Currency.Camp] = "sys_add_campvalue", [Currency.Guild] = "sys_add_guild",
    };

    /// <summary>The keys of the texts for a player who has too little of a currency.</summary>
    private static readonly Dictionary<Currency, string> s_shortageTexts = new()
    {
        [Currency.Copper] = "ui_form_guild_20", [Currency.Gold] = NoGold, [Currency.BindGold] = NoGold, [Currency.Smelt] = "Equip_Tip5",
        [Currency.Merit] = "Not_EnoughCribe",
        [Currency.BattleSoul] = "sys_shop_battle_soul_not_enough", [Currency.Chivalry] = "sys_shop_chivalry_not_enough",
        [Currency.TradeSilver] = "sys_secret_scene_22",
        [Currency.Camp] = "sys_shop_campvalue_not_enough", [Currency.Wish] = "sys_shop_honor_not_enough",
        [Currency.Guild] = "sys_shop_guild_not_enough",
    };

    public void Register(FeatureTable features)
    {
        features.OnNewRole(GiveStartAmounts);

        // Battles once paid in honour. What players still have of it is exchanged for the currency that battles pay now.
        features.OnEntering(static player =>
        {
            if (BalanceOf(player, Currency.Honour) is > 0 and var honour && Change(player, Currency.Honour, -honour))
                Change(player, Currency.BattleSoul, honour);
        });
    }

    /// <summary>The currency with this name in tables; null for any other name, such as the id of an item.</summary>
    public static Currency? CurrencyNamed(string name) => s_currencyNames.TryGetValue(name, out Currency currency) ? currency : null;

    /// <summary>
    /// Adds an amount, or takes it if it is negative. False if the player has too little. That is then noted as the reason for the refusal.
    /// </summary>
    public static bool Change(Player player, Currency currency, long amount)
    {
        Record purse = player.Record(Table);
        int row = purse.Find(TypeColumn, (int)currency);
        long balance = BalanceOf(player, currency) + amount;
        if (balance < 0)
        {
            if (s_shortageTexts.TryGetValue(currency, out string? shortage))
                Refusals.Note(player, shortage);
            return false;
        }
        if (row < 0)
            purse.Add($"{currency}", (int)currency, balance);
        else
            purse.Set(row, AmountColumn, balance);
        return true;
    }

    /// <summary>
    /// Takes bound gold first, then free gold. Takes nothing if both together are too little. For prices in free gold only, such as
    /// founding a guild, use <see cref="Change"/>.
    /// </summary>
    public static bool PayGold(Player player, long amount)
    {
        long bound = Math.Min(amount, BalanceOf(player, Currency.BindGold));
        return Change(player, Currency.Gold, bound - amount) && Change(player, Currency.BindGold, -bound);
    }

    /// <summary>Takes a price. One in bound gold can be paid with free gold as well.</summary>
    public static bool Pay(Player player, Currency currency, long price) =>
        currency == Currency.BindGold ? PayGold(player, price) : Change(player, currency, -price);

    public static bool CanPay(Player player, Currency currency, long price) =>
        BalanceOf(player, currency) + (currency == Currency.BindGold ? BalanceOf(player, Currency.Gold) : 0) >= price;

    public static long BalanceOf(Player player, Currency currency)
        => player.Record(Table) is var purse && purse.Find(TypeColumn, (int)currency) is >= 0 and var row
            ? purse.Get<long>(row, AmountColumn)
            : 0;

    /// <summary>Adds money that the player has earned. For most currencies, the gain is shown.</summary>
    public static bool Gain(Player player, long amount, Currency currency = Currency.Copper)
    {
        if (amount == 0)
            return true;
        if (s_gainTexts.TryGetValue(currency, out string? notice))
            Notices.ShowGain(player, notice, amount);

        // What a member earns in the guild's currency also counts as a contribution to the guild.
        if (currency == Currency.Guild && GuildBook.Of(player)?.Member(player) is { } member)
            member.Contribution += (int)amount;
        return Change(player, currency, amount);
    }

    private static void GiveStartAmounts(Player player)
    {
        foreach ((Currency currency, long amount) in s_startAmounts)
            player.Record(Table).Add($"{currency}", (int)currency, amount);
    }
}
