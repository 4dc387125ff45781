/*
 * Keeps gestures as entries of the player's skill container. Learn runs when a player enters and
 * whenever the friend record changes, and hands the gestures that the player may have to Teach,
 * which adds the missing ones. Answer handles the message for using a skill and lets the nearest
 * suitable traveller send the same request after a delay.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Social;

/// <summary>
/// Gestures such as bows and waves are skills. Players know most of them from the start, and learn two through friendships. A
/// traveller near by answers with the same gesture.
/// </summary>
internal sealed class Gestures : IFeature
{
    public const string Kneel = "act_kneel";
    public const string Dance = "act_dance";

    private const int KneelFriendshipLevel = 5;
    private const float AnswerDistance = 6;

    private static readonly TimeSpan s_answerDelay = TimeSpan.FromSeconds(1.5);

    public void Register(FeatureTable features)
    {
        features.OnEntering(Learn);
        features.OnChanged(FriendMemRecordId, Learn);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, Answer);
    }

    /// <summary>
    /// Does nothing if the player knows the gesture already, so Learn can go through the whole
    /// table again at every change of a friend.
    /// </summary>
    public static void Teach(Player player, string gesture)
    {
        Container skills = player.Container(SKILLVIEWID);
        if (!Knows(player, gesture))
            skills.Put(skills.FreeSlot(), (ObjPropDefine.PropConfig, gesture), ("Level", 0), ("StorageNum", 1));
    }

    private static bool Knows(Player player, string gesture) =>
        player.Container(SKILLVIEWID).Items.Any(skill => skill.Get(ObjPropDefine.PropConfig, "") == gesture);

    private static IEnumerable<string> All(GameWorld world) =>
        world.Tables.Get<ActionAnimationData>().GetAll().Select(static row => row.actionName);

    /// <summary>
    /// Only adds: Kneel stays known if the friendship later falls below level 5. A player with a
    /// friend at level 5 gets Kneel, with level 4 not. Dance is left out here for everyone but
    /// travellers, who get all gestures.
    /// </summary>
    private static void Learn(Player player)
    {
        foreach (string gesture in All(player.World))
            if (player.Traveller is not null || gesture is not (Kneel or Dance)
                || (gesture == Kneel
                    && player.Record(FriendMemRecordId)
                        .Rows.Any(static friend => (int)friend[Friends.LevelColumn] >= KneelFriendshipLevel)))
                Teach(player, gesture);
    }

    private static void Answer(Player player, Request request)
    {
        string gesture = request.Text();
        // Other skills come with the same message, so the name must be in the gesture table.
        // Turning travellers away keeps one answer from calling forth the next.
        if (player.Traveller is not null || player.IsDead || !All(player.World).Contains(gesture) || !Knows(player, gesture))
            return;
        if (player.Scene!.OtherRoles(player)
            .Where(role => role.Traveller is not null && role.Controller is not CombatController
                && role.Position.DistanceTo(player.Position) < AnswerDistance)
            .MinBy(role => role.Position.DistanceTo(player.Position)) is { } traveller)
            player.World.After(
                s_answerDelay, () => traveller.Request(CustomHeader.CLIENT_CUSTOMMSG_USE_SKILL, gesture, 0f, 0f, 0f, 0f, 0f, player.Id, 0));
    }
}
