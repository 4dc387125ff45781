/*
 * Fills a PlayerHeadPanel with sample players and NPCs that differ in type, script and properties,
 * so that their plates can be compared. Open creates the panel and the characters, finishes
 * loading, and only then hands each character to the panel. A Fight on the panel's node afterwards
 * strikes the boss and the outlaw in turn, which keeps their health changing.
 */
using Orrin.Client.Scene;
using static Orrin.Client.Objects.CNpcObject;

namespace Orrin.Client.Units.Stages;

/// <summary>Every kind of plate, and at the top of the screen the health bar of the current target: a boss, then a player.</summary>
public sealed class PlatesStage : PanelStage
{
    /// <summary>
    /// Takes the UI layers out of the world camera's mask, so that this camera does not draw them
    /// too.
    /// </summary>
    protected override void BuildWorld() =>
        ModelShelf.Afternoon(new(0, 4.6f, -11), new(0, 1.7f, 0)).BaseMask &=
            ~(GameLayer.Mask_UI | GameLayer.Mask_OutUI | GameLayer.Mask_UIModel);

    protected override void Open()
    {
        UIManager.CreatePanel<PlayerHeadPanel>();
        var veteran = SampleFolk.AddPlayer("Shen Yue", "22", new(-5, 0, -1),
            (ObjPropDefine.PropGuildName, "River Lanterns"), (ObjPropDefine.PropNation, 1),
            (ObjPropDefine.PropVipLevel, 4), (ObjPropDefine.MarkerSkinID, "mark_fox"), (ObjPropDefine.PropPeerageLevel, 2));
        // The level given here replaces the 40 that SampleFolk sets first.
        var novice = SampleFolk.AddPlayer("Gu Feng", "11", new(-2.6f, 0, -2), (ObjPropDefine.PropLevel, 3), (ObjPropDefine.PropNation, 2),
            (ObjPropDefine.PropPeerageLevel, 1));
        var outlaw = SampleFolk.AddPlayer("Mo Jian", "31", new(-0.4f, 0, -1.5f),
            (ObjPropDefine.WantedTarget, 1), (ObjPropDefine.PropCurTitle, 2));
        var elder = SampleFolk.AddNpc("Old Tang", "elder", NpcType.FunctionNpc, "CommonNpc", new(-2.2f, 0, 6));
        // Everyone starts with 1000 health; the boar is lowered to 620 further down, so its bar is
        // partly empty.
        var boar = SampleFolk.AddNpc("Wild boar", "boar", NpcType.NOMAL, "MonsterNpc", new(2, 0, -2.5f));
        var boss = SampleFolk.AddNpc("Black Wind Liu", "bandit", NpcType.BOSS, "BossNpc", new(5, 0, 0));
        var cart = SampleFolk.AddNpc("Salt for the temple", "ox", NpcType.SceneNPC, ObjPropDefine.ScriptConvoyNpc, new(2.4f, 0, 5),
            (ObjPropDefine.PropInccReward, 0.125f));
        var statue = SampleFolk.AddNpc("Bai Xue", "monk", NpcType.SceneNPC, ObjPropDefine.ScriptWorshipNpc, new(7, 0, 7),
            (ObjPropDefine.PropWorshipType, 1), (ObjPropDefine.PropWorshipValue, 214));
        var hen = SampleFolk.AddNpc("Hen", "hen", NpcType.FunctionNpc, ObjPropDefine.ScriptPatrolNpc, new(4, 0, -3));
        // The same hen again, about 23 units from the camera instead of 10.
        var farHen = SampleFolk.AddNpc("Hen", "hen", NpcType.FunctionNpc, ObjPropDefine.ScriptPatrolNpc, new(-9, 0, 10));
        (boar.mHp, boss.mShield, boss.mMaxShield, statue.Nation, veteran.Nation) = (620, 300, 400, 1, 1);
        // The panel and the models are requested above; the panel's script is fetched only after
        // this call.
        FinishLoading();

        var plates = UIManager.GetPanelScript<PlayerHeadPanel>()!;
        foreach (var character in (CGameObject[])[veteran, novice, outlaw, elder, boar, boss, cart, statue, hen, farHen])
            plates.AddInfo(character);
        plates.SetGuildDrinkBuff(veteran.mstrIdent, 15, 1);
        plates.AddTalkInfo(elder, "The river has been low since the spring. Go and ask at the mill what they have seen.");
        // A dropped item needs no character, just a node for its place and a key.
        plates.AddItemName("sabre", new Node("drop") { Position = new(0.8f, -0.9f, -3.4f) },
            "<color=#7FB2E8>Sabre of the ferryman</color>");
        plates.Node.AddComponent<Fight>().Targets = [boss, outlaw];
    }

    /// <summary>Attacks the targets in turn, each until it is defeated.</summary>
    private sealed class Fight : Component
    {
        private const double PauseSeconds = 0.8;
        /// <summary>
        /// From 1000 health, seven hits leave 90 and the eighth defeats the target.
        /// </summary>
        private const int Damage = 130;

        private double _nextTime;
        /// <summary>
        /// Only grows; its remainder by the number of targets picks the current one, so two targets
        /// alternate.
        /// </summary>
        private int _defeated;

        public CGameObject[] Targets { get; set; } = [];

        protected override void OnFrame()
        {
            if (World.Clock.Time < _nextTime)
                return;
            // Counts from the present time and not from the planned one, so a long frame is not
            // followed by a burst of hits.
            _nextTime = World.Clock.Time + PauseSeconds;
            // Targets has to hold at least one entry by the first frame, since its length is the
            // divisor.
            var target = Targets[_defeated % Targets.Length];
            target.ShowObjHP();
            target.DoAction(ActionName.AC_DAMAGE, 1);
            target.mFBX.OrNull()?.GetOrAddComponent<ObjectFlash>().Flash();
            if ((target.mHp -= Damage) > 0)
                return;
            // Refilled on defeat, so the target is whole when its turn comes again.
            target.mHp = target.mMaxHP;
            _defeated++;
        }
    }
}
