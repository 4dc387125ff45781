/*
 * Keeps one row per currency, with its number in column 1 as the key and the amount in column 2.
 * Purse mirrors the record when the role enters, and the getters read the rows through Amount at
 * each call, so no second copy of an amount can go stale. Added and changed rows pass through
 * RaiseAmount to the listeners of their currency, which is how texts set up by
 * MoneyTexts.ShowOwned stay current.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.Money;

/// <summary>The player's amount of each currency.</summary>
public sealed class MoneyRecordData()
    : RowRecordData<int, MoneyRecordData.MoneyRecordItem>(DataViewRecordNameDefine.MoneyDataRecordId,
        cols: 3, static row => row.GetInt32(1))
{
    private readonly Dictionary<CapitalType, Listeners<long>> _amounts = [];

    /// <summary>
    /// The numbers must match those in column 1 of the rows: Amount casts a member to the row key,
    /// and RaiseAmount casts m_flag back to find the listeners.
    /// </summary>
    public enum CapitalType
    {
        CAPITAL_COPPER = (int)Currency.Copper,
        CAPITAL_Gold = (int)Currency.Gold,
        CAPITAL_SMELT = (int)Currency.Smelt,
        CAPITAL_PUBLIC_OFFICE = (int)Currency.Merit,
        CAPITAL_BATTLE_SOUL = (int)Currency.BattleSoul,
        CAPITAL_HONOR = (int)Currency.Honour,
        CAPITAL_CHIVALRY = (int)Currency.Chivalry,
        CAPITAL_TRADE_SILVER = (int)Currency.TradeSilver,
        CAPITAL_CAMPVALUE = (int)Currency.Camp,
        CAPITAL_WISH = (int)Currency.Wish,
        CAPITAL_GUILD_CURRENCY = (int)Currency.Guild,
        CAPITAL_BIND_GOLD = (int)Currency.BindGold,
    }

    public long MCopper => Amount(CapitalType.CAPITAL_COPPER);
    public long MGold => Amount(CapitalType.CAPITAL_Gold);
    public long MSmelt => Amount(CapitalType.CAPITAL_SMELT);

    /// <summary>The player's merit.</summary>
    public long MArmyContrib => Amount(CapitalType.CAPITAL_PUBLIC_OFFICE);
    public long battleSoul => Amount(CapitalType.CAPITAL_BATTLE_SOUL);
    public long MHonor => Amount(CapitalType.CAPITAL_HONOR);
    public long MChivalry => Amount(CapitalType.CAPITAL_CHIVALRY);
    public long MCTradeSilver => Amount(CapitalType.CAPITAL_TRADE_SILVER);
    public long MCampValue => Amount(CapitalType.CAPITAL_CAMPVALUE);
    public long MWish => Amount(CapitalType.CAPITAL_WISH);
    public long MGuildContribute => Amount(CapitalType.CAPITAL_GUILD_CURRENCY);
    public long MBindGold => Amount(CapitalType.CAPITAL_BIND_GOLD);

    /// <summary>
    /// Callers such as Meridians.FindObstacle cast a plain number from a template to the enum, so
    /// an undefined value can arrive here. It is logged and counts as 0, which makes a price above
    /// 0 unaffordable instead of stopping the caller.
    /// </summary>
    public long GetMoneyValueByType(CapitalType type)
    {
        if (Enum.IsDefined(type))
            return Amount(type);
        LogSystem.LogErrorFormat("Cannot find the capital type:{0}", type);
        return 0;
    }

    /// <summary>The amount that can be spent if the price is in this currency. Free gold can replace bound gold.</summary>
    public long SpendableOf(CapitalType type) => GetMoneyValueByType(type) + (type == CapitalType.CAPITAL_BIND_GOLD ? MGold : 0);

    /// <summary>The amount of copper, gold ("CapitalSilver"), smelt or trade silver by the id of its item; -1 for other items.</summary>
    public long GetMoneyValueByItemId(string? itemId) => itemId switch
    {
        "CapitalCopper" => MCopper,
        "CapitalSilver" => MGold,
        "CapitalSmelt" => MSmelt,
        "CapitalTradeSilver" => MCTradeSilver,
        _ => -1,
    };

    /// <summary>Raised with the new amount of a currency.</summary>
    public Listeners<long> Amounts(CapitalType type)
    {
        // Created on first request and then kept, so that all who ask for the same currency share
        // one set of listeners.
        if (!_amounts.TryGetValue(type, out Listeners<long>? listeners))
            _amounts.Add(type, listeners = new());
        return listeners;
    }

    protected override void OnItemAdded(int key, MoneyRecordItem item)
    {
        base.OnItemAdded(key, item);
        RaiseAmount(item);
    }

    protected override void OnItemChanged(int key, MoneyRecordItem item, int nCol)
    {
        // The column isn't checked, so a change to another column raises the amount again even if
        // it is the same.
        base.OnItemChanged(key, item, nCol);
        RaiseAmount(item);
    }

    private long Amount(CapitalType type) => GetValue((int)type).DataValue;

    /// <summary>
    /// Does nothing for a currency whose listeners were never requested through Amounts.
    /// </summary>
    private void RaiseAmount(MoneyRecordItem item) => _amounts.GetValueOrDefault((CapitalType)item.m_flag)?.Raise(item.DataValue);

    public struct MoneyRecordItem : IRecordItem
    {
        public RecordItem Values { get; set; }

        /// <summary>The <see cref="CapitalType"/>.</summary>
        public readonly int m_flag => Values.Int(1, -1);
        public readonly long DataValue => Values.Long(2);
    }
}
