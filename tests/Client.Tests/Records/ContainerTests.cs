/*
 * Checks the callbacks which the client's container views raise when the player's containers
 * change. A test adds listeners that write a short text to the shared _events list, then hands
 * Expect pairs of a change and the text it must produce. Expect empties the list, makes the change
 * through ChangePlayer and compares the joined texts, so both the number and the order of
 * callbacks count. The steps of one test build on each other: a slot filled by one step is changed
 * or emptied by a later one.
 */
using System.Linq;
using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Equipment;
using Orrin.Client.Login;
using Orrin.Client.Tests.Role;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.Client.Tests.Records;

/// <summary>Which events the containers' mirrors raise for each change on the server.</summary>
public sealed class ContainerTests : RoleFixture, IListener
{
    private readonly List<string> _events = [];

    /// <summary>
    /// Set before the base class cleans up, so the listener already counts as ended during that
    /// work. The tests pass themselves as the listener along with their callbacks.
    /// </summary>
    public bool HasEnded { get; private set; }

    public override void Dispose()
    {
        HasEnded = true;
        base.Dispose();
    }

    [Fact]
    public void TheBagRaisesAnEventForEachChange()
    {
        PackageDataView bag = View<PackageDataView>();
        // The stack size is looked up while the callback runs, so it also shows whether the slot
        // is filled at that moment. Two spaces in an expected text mean that the property is
        // blank, as in "ADD 30  4", and a missing number means that no item was found.
        bag.Changed.Add(this,
            change => _events.Add(
                $"{change.Type} {change.Index} {change.Property} {bag.GetPackItemByIndex(change.Index)?.stackNumber}".Trim()));

        // The last number is the stack size and not the new value: binding the item gives
        // "BindStatus 3" because three are left. An item with an unknown Config still raises ADD,
        // but its removal raises nothing.
        Expect(
            (player => BagOf(player).Put(30, ("Config", "Item1010003"), ("Amount", 4), ("BindStatus", 0)), "ADD 30  4"),
            (player => BagOf(player)[30]!.Set("Amount", 3), "CHANAGE 30 Amount 3"),
            (player => BagOf(player)[30]!.Set("BindStatus", 1), "CHANAGE 30 BindStatus 3"),
            (player => BagOf(player).Put(31, ("Config", "Item0000000")), "ADD 31"),
            (player => BagOf(player).Remove(31), ""),
            (player => BagOf(player).Set("LockedSize", 50), "PROPERTY 0"));
        // The whole stack follows its BindStatus, so all three count as bound and none as unbound.
        Assert.Equal((3, 0), (bag.GetBindPackItemCountByItemId("Item1010003"), bag.GetUnBindPackItemCountByItemId("Item1010003")));
        // LockedSize was set to 50 by the last step, so the free slots are 50 less the items held.
        Assert.Equal(50 - bag.mPackItems.Count, bag.packageViewProp.FreePackBoxCount);
        Assert.Equal(["Can not find item:Item0000000"], Log.Errors);

        _events.Clear();
        Move(30, 31);
        Move(31, 30);
        // A single move message has to raise the same three events as a removal and an addition.
        // The stack of 3 can still be read at REMOVE_BEFORE but is gone at REMOVE.
        Assert.Equal("REMOVE_BEFORE 30  3, REMOVE 30, ADD 31  3, REMOVE_BEFORE 31  3, REMOVE 31, ADD 30  3", string.Join(", ", _events));

        // The item in slot 1 is swapped.
        int all = bag.mPackItems.Count;
        // Both slots are filled, so the number of items stays the same while the stack of 3 turns
        // up in slot 1.
        Move(30, 1);
        Assert.Equal((all, 3), (bag.mPackItems.Count, bag.GetPackItemByIndex(1)!.stackNumber));
        Move(1, 30);

        Expect((player => BagOf(player).Remove(30), "REMOVE_BEFORE 30  3, REMOVE 30"));
        Assert.Equal(0, bag.GetFreeBagPos());
        ChangePlayer(player => BagOf(player).Remove(3));
        Assert.Equal(3, bag.GetFreeBagPos());

        // The local server removes an item and adds it again. Other servers may send a single message.
        static void Move(int from, int to) => ((GameCore)Instance.Get<Game>()!.GetCore()).OnMessage(
            (int)EmNetId.EM_NET_MAIN, (int)GlobalServerMsg.SERVER_VIEW_CHANGE,
            new MessageServerViewObjectChangePos { ViewId = VIEWPORT_ITEM_BOX, Index = from, NewIndex = to });
    }

    [Fact]
    public void WornEquipmentIsUpdatedInPlace()
    {
        // Fetched before the changes and read again after them, so that the test sees whether this
        // same object receives the new star level.
        PackDataViewEquipmentItem weapon = RoleEquipmentInfo.GetEquipDataByIndex(1)!;
        View<RoleEquipDataView>().equipchangecallback.Add(AddEvent);
        // The flag tells whether the slot is filled while the listener runs: already empty for
        // "off", already filled for "on".
        RoleEquipmentInfo.m_OnRemoveEquipment.Add(slot => _events.Add($"off {slot} {RoleEquipmentInfo.GetEquipDataByIndex(slot) != null}"));
        RoleEquipmentInfo.m_OnAddEquipment.Add(slot => _events.Add($"on {slot} {RoleEquipmentInfo.GetEquipDataByIndex(slot) != null}"));

        Expect(
            (player => EquipmentOf(player)[1]!.Set("EquipStarLevel", 2), "1 EquipStarLevel"),
            (player => EquipmentOf(player).Move(1, BagOf(player), 30), "off 1 False"),
            (player => BagOf(player).Move(30, EquipmentOf(player), 1), "on 1 True"));

        Assert.Equal(2, ((EquipItemInfo)weapon.itemInfo!).StarLevel);
        // This callback was added without a listener object, so it is taken off by hand, which
        // needs the named local function and not a lambda.
        View<RoleEquipDataView>().equipchangecallback.Remove(AddEvent);
        RoleEquipmentInfo.ClearData();

        void AddEvent((int Slot, string Name) change) => _events.Add($"{change.Slot} {change.Name}");
    }

    [Fact]
    public void SkillsRaiseEventsWhenLearnedUpgradedAndLost()
    {
        SkillDataView skills = View<SkillDataView>();
        SkillDataViewObjectItem first = skills.GetSkillByIndex(1)!;
        (string id, int slot) = (first.skillID, int.Parse(first.ident));
        skills.skillUnLockCallBack.Add(this, _ => _events.Add("learned"));
        skills.skillAddCallBack.Add(this, _ => _events.Add("button"));
        skills.skillModifyCallBack.Add(this, _ => _events.Add("changed"));
        skills.skillRemoveCallBack.Add(this, _ => _events.Add("lost"));

        // Learning a skill raises three callbacks in a fixed order. The skill with the Config
        // "foreign" raises just "changed" when put and nothing when removed.
        Expect(
            (player => player.Container(SKILLVIEWID).Remove(slot), "lost"),
            (player => player.Container(SKILLVIEWID).Put(slot, ("Config", id), ("Level", 2)), "learned, button, changed"),
            (player => player.Container(SKILLVIEWID)[slot]!.Set("Level", 3), "changed"),
            (player => player.Container(SKILLVIEWID).Put(40, ("Config", "foreign"), ("Level", 1)), "changed"),
            (player => player.Container(SKILLVIEWID).Remove(40), ""));

        Assert.Equal(3, skills.GetSkillById(id)!.level);
    }

    [Fact]
    public void BuffsRaiseEventsWhenAddedRestartedAndRemoved()
    {
        BufferDataView buffs = View<BufferDataView>();
        // The role's own buff may arrive late. Without this wait it could add a "came" to a later
        // step.
        WaitUntil(() => buffs.buffDataViewObjectItems.Count == 1);
        buffs.mBuffAdd.Add(this, _ => _events.Add("came"));
        buffs.mBuffChange.Add(this, _ => _events.Add("anew"));
        // The view is asked during the callback: "goes True" means that it still knows the buff
        // while its removal is announced.
        buffs.mBuffRemove.Add(this, _ => _events.Add($"goes {buffs.IsContainerDebuff("buff_moon")}"));

        // A new LifeTime alone is silent, and a new AddTime is what counts as a restart. A buff
        // with an unknown Config neither comes nor goes.
        Expect(
            (player => player.Container(VIEWPORT_BUFFER).Put(2, ("Config", "buff_moon"), ("LifeTime", 5000), ("AddTime", 100L)), "came"),
            (player => player.Container(VIEWPORT_BUFFER)[2]!.Set("LifeTime", 9000), ""),
            (player => player.Container(VIEWPORT_BUFFER)[2]!.Set("AddTime", 200L), "anew"),
            (player => player.Container(VIEWPORT_BUFFER).Remove(2), "goes True"),
            (player => player.Container(VIEWPORT_BUFFER).Put(2, ("Config", "unknown")), ""),
            (player => player.Container(VIEWPORT_BUFFER).Remove(2), ""));
    }

    [Fact]
    public void MarksRaiseEventsForLevelsAndRefining()
    {
        MarkDataView marks = View<MarkDataView>();
        ChangePlayer(player => player.Set("Level", 8)); // unlocks the mark
        marks.markLvUpCallBack.Add(this, _ => _events.Add("level"));
        marks.markModifyCallBack.Add(this, _ => _events.Add("changed"));

        // A new level raises both callbacks, the level first. Adding or editing a refining row
        // raises just the general one.
        Expect(
            (player => player.Container(MarkViewID)[1]!.Set("IsLook", 1), "changed"),
            (player => player.Container(MarkViewID)[1]!.Set("Level", 2), "level, changed"),
            (player => player.Container(MarkViewID)[1]!.Record("rec_marker_baptise").Add("AttackAdd", 10), "changed"),
            (player => player.Container(MarkViewID)[1]!.Record("rec_marker_baptise").Set(0, 1, 15), "changed"));

        // Rules out a power of zero, with which the next comparison could hold without any
        // refining being counted.
        Assert.InRange(marks.GetMarkTotalPower(), 1, int.MaxValue);
        // The expected power comes from the refined value alone: the 15 that replaced the 10,
        // times the rate of AttackAdd, cut to a whole number.
        Assert.Equal(((int)(15 * marks.GetPropRateByName("AttackAdd")), 2), (marks.GetMarkTotalPower(), marks.markLevel));
    }

    [Fact]
    public void AStoneKeepsItsOtherAttributesWhenOneChanges()
    {
        MeridianDataView stones = View<MeridianDataView>();
        // Writes out the attributes of all groups, so a lost or doubled one shows up in the text.
        stones.meridianItemChanged.Add(this, stone => _events.Add(string.Join(' ', stone.packageDic.SelectMany(group => group.Value))));

        // The added attribute lands in row 1, behind one that is there from the start. Changing it
        // from 7 to 9 and removing it must leave 1500001 in place. ColorLevel is silent, while
        // Level raises the callback with the same attributes.
        Expect(
            (player => Attributes(player).Add(7, 2), "1500001 7"),
            (player => Attributes(player).Set(1, 0, 9), "1500001 9"),
            (player => player.Container(VIEWPORT_MERIDIAN_BOX)[1]!.Set("ColorLevel", 4), ""),
            (player => Attributes(player).RemoveAt(1), "1500001"),
            (player => player.Container(VIEWPORT_MERIDIAN_BOX)[1]!.Set("Level", 2), "1500001"));
        Assert.Single(stones.InitSoulMeridainDic()[1]);

        // The stone must keep its experience and attributes in the bag, where another view reads
        // it.
        ChangePlayer(player => player.Container(VIEWPORT_MERIDIAN_BOX).Move(1, BagOf(player), 30));
        PackDataViewBaseItem stone = Assert.Single(View<PackageDataView>().GetBianStoneWithSpecial().Values);
        Assert.Equal((1402, 150, 1500001), (stone.basePackage, stone.totalExp, stone.packageDic[0].Single()));
        // Must exceed what the base pack gives by itself, so the stone's own values have to count
        // too.
        Assert.True(stone.battleAbility > UtilsProp.GetBattleAbility(PropManager.GetMeridianPack(1402), 1));

        static LocalServer.World.Record Attributes(Player player) => player.Container(VIEWPORT_MERIDIAN_BOX)[1]!.Record("random_pak_rec");
    }

    /// <summary>
    /// Runs the steps in order on the same player and checks each one before the next begins. An
    /// empty expectation means that the change must raise no callback.
    /// </summary>
    private void Expect(params (Action<Player> Change, string Events)[] steps)
    {
        foreach ((Action<Player> change, string expected) in steps)
        {
            _events.Clear();
            ChangePlayer(change);
            Assert.Equal(expected, string.Join(", ", _events));
        }
    }
}
