/*
 * Checks the plates that PlayerHeadPanel shows above players and other characters, along with
 * speech bubbles, item names and health bars. The constructor opens a panel for each test case;
 * AddPlate registers an object with it, Plates collects the items below its node, and VisibleNames
 * lets a second pass before it reads their opacity. Positions matter: the camera stands at z =
 * -12, so of two objects before it the one with the smaller z is nearer.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Objects;
using Orrin.Client.Ui;
using Orrin.Client.Units;
using Orrin.Client.Units.Mounts;
using Orrin.Client.Units.Stages;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Windows;
using static Orrin.Client.Objects.CNpcObject;

namespace Orrin.Client.Tests.Models;

public sealed class NamePlateTests : ModelFixture
{
    private readonly PlayerHeadPanel _panel;

    public NamePlateTests()
    {
        UIManager.CreatePanel<PlayerHeadPanel>();
        Advance();
        // Fetched only after Advance, when loading is over.
        _panel = UIManager.GetPanelScript<PlayerHeadPanel>()!;
    }

    [Theory]
    [InlineData(NpcType.NOMAL, "MonsterNpc", typeof(NpcHeadInfoItem))]
    [InlineData(NpcType.FunctionNpc, "CommonNpc", typeof(HeadInfoItem))]
    [InlineData(NpcType.SceneNPC, "CommonNpc", typeof(PlayerHeadInfoItem))]
    [InlineData(NpcType.StaticNpc, "SafeAreaNpc", null)]
    [InlineData(NpcType.CollectedNPC, "CommonNpc", null)]
    public void EachKindOfNpcHasItsPlate(NpcType type, string script, Type? plate)
    {
        var npc = AddPlate(SampleFolk.AddNpc("Liu", "bandit", type, script, Vector3.Zero));
        // AddPlate has already registered the character, so this is the second time.
        // SingleOrDefault throws on two plates, so the repeat must not add one; null stands for a
        // kind without a plate.
        _panel.AddInfo(npc);
        Assert.Equal(plate, Plates().SingleOrDefault().OrNull()?.GetType());
    }

    [Theory]
    [InlineData("GuildText", "GuildName", "Lanterns")]
    [InlineData("Nation2", "Nation", 2)]
    [InlineData("Protected", "AvoidPVP", 1)]
    [InlineData("Protected", "Level", 1)]
    [InlineData("reward", "WantedTarget", 1)]
    [InlineData("catch", "ChaseState", 1)]
    [InlineData("Vip", "VipLevel", 2)]
    [InlineData("TitleName", "CurTitle", 1)]
    [InlineData("TitleBg", "PeerageLevel", 1)]
    public void AReusedPlateHidesTheLinesOfItsLastOwner(string line, string property, object value)
    {
        var owner = AddPlate(AddPlayer((property, value)));
        var plate = _panel.heroInfos[owner.mstrIdent];
        Assert.True(plate.Node.FindChild(line)!.ActiveInTree);
        _panel.RemoveInfo(owner.mstrIdent);
        // The next player is added without the property. Getting the same plate back proves the
        // reuse, so a line left over from the last owner would be seen.
        AddPlate(AddPlayer());
        Assert.Same(plate, Assert.Single(Plates()));
        Assert.False(plate.Node.FindChild(line)!.ActiveInTree);
    }

    [Fact]
    public void OverlappingNamesShowTheNearerOneUnlessTheOtherSpeaks()
    {
        // Far stands half a metre behind Near and overlaps it; Aside is five metres off and
        // overlaps neither. Speech lets Far win, and once Near has moved away all three fit.
        var far = AddPlate(SampleFolk.AddPlayer("Far", "11", new(0, 0, 0.5f)));
        var near = AddPlate(SampleFolk.AddPlayer("Near", "11", Vector3.Zero));
        AddPlate(SampleFolk.AddPlayer("Aside", "11", new(5, 0, 0)));
        Assert.Equal(["Aside", "Near"], VisibleNames());
        _panel.AddTalkInfo(far, "Hear me!");
        Assert.Equal(["Aside", "Far"], VisibleNames());
        _panel.RemoveTalkInfo(far.mstrIdent);
        near.mVisualTrans!.Position = new(-5, 0, 0);
        Assert.Equal(["Aside", "Far", "Near"], VisibleNames());
    }

    [Fact]
    public void APartnersNameGivesWayToThatOfAPlayer()
    {
        AddPlate(SampleFolk.AddPlayer("Player", "11", new(0, 0, 0.5f)));
        // The partner is nearer to the camera and would win by distance, but being a partner
        // counts for more.
        AddPlate(SampleFolk.AddPlayer("Partner", "11", Vector3.Zero)).mDynamicUnit!.isPartner = true;
        Assert.Equal(["Player"], VisibleNames());
    }

    /// <summary>Names give way to each other, but health bars don't.</summary>
    [Fact]
    public void OverlappingMonstersAllShowTheirHealth()
    {
        for (int i = 0; i < 5; i++)
            AddPlate(SampleFolk.AddNpc($"Bandit {i}", "bandit", NpcType.NOMAL, "MonsterNpc", new(i * 0.3f, 0, 0)));
        Assert.Equal(5, VisibleNames().Length);
        Assert.All(Plates(), plate => Assert.True(plate.Node.FindChild("RSlider")!.ActiveInTree));
        // A missing group or an opacity other than 0 counts as shown. The five monsters stand
        // within 1.2 metres, so some names must give way while each plate itself stays visible.
        Assert.InRange(Plates().Count(plate => plate.Node.FindChild("Names")!.GetComponent<OpacityGroup>() is not { Opacity: 0 }), 1, 3);
    }

    [Theory]
    [InlineData(-11.8f, 0)]
    [InlineData(11.8f, 0)]
    [InlineData(0, 6.2f)]
    public void SpeechBubblesStayOnTheScreen(float x, float y)
    {
        _panel.AddTalkInfo(AddPlate(SampleFolk.AddPlayer("Wei", "11", new(x, y, 0))),
            "The river has been low since the spring. Go and ask at the mill.");
        Assert.Equal(["Wei"], VisibleNames());
        var bubble = Plates()[0].Node.FindChild("Bubble")!.Area!;
        var (low, high) = (bubble.ToScreen(bubble.Rect.Centre - bubble.Size / 2), bubble.ToScreen(bubble.Rect.Centre + bubble.Size / 2));
        // Takes the smallest gap to the left, right and upper edges of a screen of 1136 by 640; a
        // right side at 1130, for example, leaves 6. A negative gap means the bubble sticks out,
        // and one above 8 that it was pushed in too far.
        Assert.InRange(Math.Min(low.X, Math.Min(1136 - high.X, 640 - high.Y)), 0, 8);
        Assert.InRange(bubble.Width, 200, 250);
    }

    /// <summary>
    /// With the camera at -12, z = 10 is 22 metres away: too far for the hen's name but not for the
    /// elder's, which is gone at 52 metres.
    /// </summary>
    [Theory]
    [InlineData("hen", 0, true)]
    [InlineData("hen", 10, false)]
    [InlineData("elder", 10, true)]
    [InlineData("elder", 40, false)]
    [InlineData("elder", -20, false)] // behind the camera
    public void SmallModelsOnlyShowTheirNamesFromNear(string model, float z, bool isNamed)
    {
        AddPlate(SampleFolk.AddNpc("Liu", model, NpcType.FunctionNpc, "CommonNpc", new(0, 0, z)));
        Assert.Equal(isNamed, VisibleNames().Length > 0);
    }

    [Fact]
    public void TheNameStaysLevelAboveARunnerAndIsLowerAboveASittingPlayer()
    {
        var player = AddPlayer();
        Advance();
        var standing = player.headpoint!.Position;
        Assert.InRange(standing.Y, 1.95f, 2.2f);
        player.MoveState(true);
        Advance();
        // Compares without a tolerance, so the head point must not bob with the running animation.
        Assert.Equal(standing, player.headpoint.Position);
        player.MoveState(false);
        player.AnimatorStateChange((int)IdleType.SitLeader, -1);
        Advance();
        Assert.InRange(player.headpoint.Position.Y, 1.4f, 1.7f);
    }

    [Fact]
    public void ACartsPlateIsBelowThatOfItsDriver()
    {
        var cart = AddPlate(SampleFolk.AddNpc("Cart", "ox", NpcType.ConvoyNpc, "ConvoyNpc", Vector3.Zero));
        var driver = AddPlate(AddPlayer(("SeatOrder", 1)));
        Advance();
        // Needs the cart's loaded model, hence the Advance before it. The name matches the
        // driver's SeatOrder of 1.
        _ = new Node("RidePoint1", cart.mFBX) { LocalPosition = new(1, 1, 0) };
        driver.mMountBehaviour = cart.mFBX!.AddComponent<HorseVanBehavior>();
        driver.OnMount(immediately: false);
        Advance(2);
        var above = PositionOf(driver) - PositionOf(cart);
        Assert.Equal(0, above.X, 2f);
        Assert.InRange(above.Y, 8, 12);

        Vector2 PositionOf(CGameObject owner) => Plates().Single(plate => plate.obj == owner).Node.Area!.AnchoredPosition;
    }

    [Fact]
    public void AllPlayersOfACrowdHaveAPlate()
    {
        for (int i = 0; i <= 100; i++)
            AddPlate(AddPlayer());
        Assert.Equal(101, Plates().Count);
    }

    [Fact]
    public void PlatesAreHiddenByKind()
    {
        AddPlate(AddPlayer());
        AddPlate(SampleFolk.AddNpc("Liu", "elder", NpcType.FunctionNpc, "CommonNpc", new(5, 0, 0)));
        _panel.SetAllHIAvtive(mainRole: true, player: false, other: true);
        Assert.Equal(["Liu"], VisibleNames());
        _panel.SetAllHIAvtive(mainRole: true, player: true, other: false);
        Assert.Equal(["Wei"], VisibleNames());
    }

    [Fact]
    public void ItemsOnTheGroundHaveNames()
    {
        _panel.AddItemName("drop", new Node("drop"), "Sabre");
        Assert.Equal("Sabre", _panel.Node.FindChild("LowerContent")!.GetComponentBelow<Text>()!.Content);
    }

    /// <summary>
    /// The text is the current layer and the fill is what is left of it. The boss cases fit five
    /// layers: 999 of 1000 is 4.995 layers, shown as 5 and 0.995, and 1 of 2 is 2.5, shown as 3 and
    /// 0.5. The elite's 1.5 layers give 2 and 0.5, with health beyond the range of int.
    /// </summary>
    [Theory]
    [InlineData(NpcType.BOSS, 1000, 1000, "5", 0)]
    [InlineData(NpcType.BOSS, 999, 1000, "5", 0.995f)]
    [InlineData(NpcType.BOSS, 1, 2, "3", 0.5f)]
    [InlineData(NpcType.Elite, 3_000_000_000, 6_000_000_000, "2", 0.5f)]
    [InlineData(NpcType.MirrorNpc, 50, 100, "50%", 0.5f)]
    public void TheHealthBarShowsLayersOrAPercentage(NpcType type, long health, long maxHealth, string text, float fill)
    {
        var npc = SampleFolk.AddNpc("Liu", "bandit", type, "MonsterNpc", Vector3.Zero);
        (npc.mHp, npc.mMaxHP) = (health, maxHealth);
        _panel.ShowHP(npc);
        var bar = _panel.Node.FindChild(type == NpcType.MirrorNpc ? "TargetStatusUI" : "BossStatusUI")!;
        var number = bar.FindChild<Text>(text.EndsWith('%') ? "PlayerHPText" : "Label_GaugeCount")!;
        Assert.Equal((text, true), (number.Content, number.Node.ActiveInTree));
        Assert.Equal(fill, bar.FindChild<Image>("FrontSpr")!.FillAmount, 0.001f);
        // Without health, the number has to be hidden after one step.
        npc.mHp = 0;
        Advance(0.02);
        Assert.False(number.Node.ActiveInTree);
    }

    /// <summary>
    /// Returns its argument with its own type, so that a test can add an object and go on using it
    /// in one expression.
    /// </summary>
    private T AddPlate<T>(T obj) where T : CGameObject
    {
        _panel.AddInfo(obj);
        return obj;
    }

    private List<HeadInfoItem> Plates()
    {
        var plates = new List<HeadInfoItem>();
        _panel.Node.GetComponentsBelow(plates);
        return plates;
    }

    /// <summary>
    /// Each call moves the world on by at least a second, which gives overlapping names time to
    /// settle. The result is sorted, so it doesn't depend on the order of the plates.
    /// </summary>
    private string[] VisibleNames()
    {
        Advance(1);
        return [.. Plates().Where(plate => plate.Node.GetComponent<OpacityGroup>()!.Opacity > 0).Select(plate => plate.obj!.Name).Order()];
    }
}
