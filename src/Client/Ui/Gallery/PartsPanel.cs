/*
 * Fills a window with fixed sample data for shared parts: folding groups, sortable people, awards,
 * a countdown and a quantity picker with prices. OnInit creates the parts and their handlers, and
 * OnOpen then loads them with data. People reach the list through ShowPeople, which sorts them
 * with _sorting first and is also handed to the sort titles as their callback. OnClose gives the
 * award cells back.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Features.Social;
using Orrin.Framework;
using static Orrin.Client.Features.Money.MoneyRecordData.CapitalType;

namespace Orrin.Client.Ui.Gallery;

/// <summary>Shows the larger parts that several windows share, to try them and to copy from.</summary>
public sealed class PartsPanel : PanelLogic
{
    private static readonly Information[] s_people =
    [
        new("Mei Lan", 52, "River Guard", 2, 3) { Nation = 1, Vip = 3, Power = 18_420 },
        new("Old Qiu", 31, "", 1, 1) { Nation = 2, Power = 6_310 },
        new("Tamsin Vale", 60, "Nine Lanterns", 2, 2) { Nation = 1, Vip = 8, Power = 31_775 },
        new("Jin", 9, "", 1, 2),
    ];

    private SortTitles<Information> _sorting = null!;

    [NotStored]
    public FoldingList<string> Groups { get; private set; } = null!;

    [NotStored]
    public QuantityPicker Number { get; private set; } = null!;

    protected override void OnInit()
    {
        BindButton("CloseBtn", HideSelf);
        Groups = new(this, Need<ScrollView>("Groups"), Say);
        CreateRowPool<PersonRow>(Need("Person"));
        // ShowPeople reads _sorting, so it mustn't run before this assignment is complete; OnOpen
        // makes the first direct call.
        _sorting = new(this, Need("Titles"), Need<RecyclingList>("People"), ShowPeople) { { "ByPower", static person => person.Power },
            { "ByLevel", static person => person.Level }, { "ByName", static person => person.Name } };
        Number = Need("Number").GetOrAddComponent<QuantityPicker>();
        Number.Init(count => Need<Button>("Buy").Usable = count > 0);
        Number.ShowAllButton(() => Number.Max);
        BindButton(Need<Button>("Buy"), () => Say(Number.CanPay ? $"{Number.Value} bought." : "You haven't got that much."));
    }

    protected override void OnOpen(params object?[] showParams)
    {
        Groups.Show([
            new("weapons", "Weapons", new("swords", "Swords"), new("spears", "Spears"), new("fans", "Fans")),
            new("clothes", "Clothes", new("coats", "Coats"), new("boots", "Boots")),
            new("tea", "Tea"),
            new("stones", "Stones", new("rough", "Rough"), new("cut", "Cut")),
        ]);
        // The dot and the choice name entries by their ids, so they come after Show.
        Groups.SetDot("boots", true);
        Groups.Choose("spears");
        ShowPeople();
        AwardCells.Show(Need("Awards"), AwardManager.ConvertToList("Item2010001:5,CapitalCopper:2000,Item1010001:3,Item1010003:5"));
        CountDown.Start(Need<Text>("Left"), 90, static left => $"Still {UtilTools.ConvertSecsToMinute(left)}", () => Say("Over."));
        Number.SetPrices(Need("Cost"), (CAPITAL_Gold, 20), (CAPITAL_COPPER, 300));
        Number.SetRange(1, 99);
        Number.Choose(12);
    }

    protected override void OnClose(bool forceClose) => AwardCells.Recycle(Need("Awards"));

    private void Say(string text) => Need<Text>("Said").Content = text;

    private void ShowPeople()
    {
        // Each call makes a new array, so the buttons created below keep matching the order in
        // which their rows were shown.
        Information[] people = [.. _sorting.Sort(s_people)];
        // A row gets as many buttons as its index: none in row 0, Greet in row 1, all three in row
        // 3. There are only three labels, so s_people can't have more than four entries unless
        // labels are added.
        ShowRowsFromStart<PersonRow>(Need<RecyclingList>("People"), people.Length, (row, index) => row.Show(
            people[index], index == 0 ? "on the way here" : "", [.. Enumerable.Range(0, index)
                .Select(action => new SystemBtnItem(((string[])["Greet", "Invite", "Refuse"])[action], () => Say(people[index].Name)))]));
    }
}
