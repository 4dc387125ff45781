/*
 * Tests strokes, a skill, a dodge and a real fight on a new role. The server places the enemies
 * around the role, the keys do the fighting, and the results are read from the server, the
 * client's objects or the window. MeetStrawMen sets up the group that StrikeThree measures, and
 * MeetBoar leaves a wounded role beside the boar that FightBack kills, so the steps must keep
 * their order.
 */
using System.Linq;
using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Movement.Keys;
using Orrin.Client.Objects;
using Orrin.Client.Ui;
using Orrin.Data.Protocol;
using Orrin.Engine;
using Orrin.Engine.Platform;
using Orrin.Framework.Tools;
using Orrin.LocalServer.World;
using static Orrin.Desktop.Journeys.Autopilot;

namespace Orrin.Desktop.Journeys;

/// <summary>A new role fights straw men and a boar, with the player's keys.</summary>
public sealed partial class Journey
{
    private const string Straw = "straw_man";
    private const string Boar = "beast_boar";

    /// <summary>Three in front of the role, which faces −x, and one behind it.</summary>
    private static readonly Vector2[] s_strawMenOffsets = [new(-1.9f, 0), new(-1.7f, 1.3f), new(-1.7f, -1.3f), new(2.6f, 0)];

    private Step[] Practice =>
    [
        new("login", ReachLogin),
        new("guest", SignIn),
        new("valley", CreateRole),
        new("ground", MeetStrawMen),
        new("combo", StrikeThree, "4100015"),
        new("skill", UseSkill),
        new("dodge", Dodge),
        new("boar", MeetBoar),
        new("victory", FightBack),
    ];

    private IEnumerator<Wait?> MeetStrawMen()
    {
        // The run of 4 towards −x leaves the role facing the side on which three of the straw men
        // will stand.
        yield return _pilot.Run(s_eastBank, s_eastBank - new Vector2(4, 0));
        // The enemies are placed relative to the server's position of the role, which must agree
        // with the client's first.
        yield return StartRoutine(AwaitServerPosition());
        _server.Change(static world =>
        {
            var player = world.Players.Single();
            player.Set(ObjPropDefine.PropLevel, 5);
            // The offsets lie on the ground: their Y is added to the world's Z. The height is the
            // player's own.
            foreach (var offset in s_strawMenOffsets)
                world.Spawn(Straw, player.Scene!, player.Position with { X = player.Position.X + offset.X,
                    Z = player.Position.Z + offset.Y });
        });
        // Waits for exactly four with models. The farthest offset is 2.6, well inside the limit of
        // 5.
        yield return Until(() => ObjectManager.CanBeAttackObjects.Count(IsNear) == s_strawMenOffsets.Length, "four straw men");
        yield return Wait.Seconds(1.5);

        static bool IsNear(CGameObject one) =>
            one is CNpcObject { mNpcInfo.ID: Straw } && one.mFBX != null && Vector3.Distance(one.Position, Role.Position) < 5;
    }

    /// <summary>The server must say that the three in front are hurt, and the one behind isn't.</summary>
    private IEnumerator<Wait?> StrikeThree()
    {
        Hand.HoldKey(Key.F);
        // The first number on the screen shows that a stroke has landed. The key stays down for
        // 1.6 seconds more, so that further strokes follow.
        yield return Until(() => UIManager.GetPanelScript<HurtTextPanel>()!.Node.GetComponentBelow<HurtInfoItem>() != null, "numbers");
        yield return Wait.Seconds(1.6);
        Hand.ReleaseKey(Key.F);
        long[] hurts = _server.Read(static world =>
        {
            var player = world.Players.Single();
            var men = player.Scene!.Entities.OfType<Monster>()
                .Where(one => one.Row.Id == Straw && one.Position.DistanceTo(player.Position) < 7);
            // Ordered by X, the three in front (−1.9, −1.7, −1.7) come before the one behind
            // (2.6), which is why the expected pattern ends in 0. ToArray runs the query inside
            // the read, while the world may be looked at.
            return men.OrderBy(one => one.Position.X).Select(one => one.MaxHP - one.HP).ToArray();
        });
        // The pattern also demands exactly four entries, so a missing straw man fails as well.
        Expect(hurts is [> 0, > 0, > 0, 0], $"three before the role to be hurt and none behind it, not {string.Join(", ", hurts)}");
    }

    private IEnumerator<Wait?> UseSkill()
    {
        yield return Until(() => !Role.IsPlaySkill, "the end of the last stroke");
        // The skill's key may do nothing while something covers the world.
        yield return Until(() => !UIManager.IsWorldCovered, "the world to be seen again");
        string skill = Role.currentData!.skillList[0];
        Hand.PressKey(Key.D1);
        // The rest time is checked first in the skill's state and then on the button, so a failure
        // tells which of the two is wrong.
        yield return Until(() => SkillControl.GetSkillCD(skill) > 0, "the skill to rest");
        yield return Until(
            () => Instance.Get<VirtualKeyControl>()!.GetFreezeByKeyCode(CustomKeyCode.Skill1) is { IsCD: true }, "its button to show that");
    }

    private IEnumerator<Wait?> Dodge()
    {
        yield return Until(() => !Role.IsPlaySkill, "the end of the skill");
        // Taken before the key is pressed, because the dodge is measured as a distance from here.
        var position = Autopilot.MapPosition;
        Hand.PressKey(Key.Q);
        yield return Until(() => Vector2.Distance(position, Autopilot.MapPosition) > 1, "the role to dodge");
    }

    /// <summary>The village is safe, but a boar across the river attacks the role.</summary>
    private IEnumerator<Wait?> MeetBoar()
    {
        yield return _pilot.Run(s_bridge, s_westBank);
        yield return Wait.Seconds(0.5);
        _server.Change(static world =>
        {
            var player = world.Players.Single();
            world.Spawn(Boar, player.Scene!, player.Position with { X = player.Position.X - 3 });
        });
        // Only the boar's blow can end this step, as the role itself doesn't strike yet.
        yield return Until(() => Role.mHp < Role.mMaxHP, "the boar to strike");
        yield return Wait.Seconds(0.15);
    }

    private IEnumerator<Wait?> FightBack()
    {
        Hand.HoldKey(Key.F);
        // Boars includes dead ones on purpose. The steps after this follow the same boar from its
        // death to its removal: first the lock on it must go, then the object, then the state of
        // combat.
        yield return Until(() => Boars.Any(static boar => boar.Dead), "the boar to fall");
        Hand.ReleaseKey(Key.F);
        yield return Until(() => SkillControl.CurrentLock == null, "the dead boar to be no target");
        yield return Until(() => !Boars.Any(), "the boar to go");
        yield return Until(() => Role.fightState == 0, "peace");
    }

    /// <summary>
    /// The query runs anew at each use and measures from the role's present position.
    /// </summary>
    private static IEnumerable<CNpcObject> Boars =>
        ObjectManager.mObjects.Values.OfType<CNpcObject>()
            .Where(one => one.mNpcInfo?.ID == Boar && Vector3.Distance(one.Position, Role.Position) < 15);
}
