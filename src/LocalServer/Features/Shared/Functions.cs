/*
 * Keeps two 64-bit masks on each role, with one bit per ActivityFunction id: PropFunctionState for
 * what is unlocked and FuncActivityAwardState for awards not yet taken. UnlockAvailable runs for a
 * new role, on entering, and when the level or the finished quests change; it sets bits in both
 * masks. A client message later leads to GiveAward, which clears the award bit and hands out the
 * items. Other features ask IsUnlocked, which only reads the first mask.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Shared;

/// <summary>Unlocks the functions of the game for a role, depending on its level and its finished quests.</summary>
internal sealed class Functions : IFeature
{
    private const int QuestCondition = 0;

    public void Register(FeatureTable features)
    {
        features.OnNewRole(UnlockAvailable);

        // An update may have changed the conditions since the role was last online.
        features.OnEntering(UnlockAvailable);
        features.OnChanged(ObjPropDefine.PropLevel, UnlockAvailable);
        features.OnChanged(TaskCompleteRecordId, UnlockAvailable);
        features.On(CustomHeader.CLIENT_CUSTOMMSG_ACTIVATE_FUNC, ClientMessage.TakeAward, GiveAward);
    }

    private enum ClientMessage
    {
        TakeAward = 0,
    }

    /// <summary>Whether a function is unlocked, by its id in the table "FuncRec". A lock is noted as the reason for the refusal.</summary>
    public static bool IsUnlocked(Player role, string function)
    {
        // An id without a row counts as locked, and no reason is noted.
        if (role.World.Tables.Get<FuncActivityData>().GetAll().FirstOrDefault(row => row.FuncRes == function) is not { } row)
            return false;
        bool isUnlocked = (role.Get(ObjPropDefine.PropFunctionState, 0L) >> row.ActivityFunction & 1) != 0;
        // For a quest row, Value is a quest id; for the others it is the level needed.
        if (!isUnlocked && row.Type == QuestCondition)
            Refusals.Note(role, "sys_opens_by_quest");
        else if (!isUnlocked)
            Refusals.HasLevel(role, row.Value);
        return isUnlocked;
    }

    private static void UnlockAvailable(Player role)
    {
        int level = role.Get(ObjPropDefine.PropLevel, 1);
        Record finishedQuests = role.Record(TaskCompleteRecordId);
        long oldState = role.Get(ObjPropDefine.PropFunctionState, 0L);
        // Only functions whose bit is still clear are taken, so an award becomes pending once,
        // however often this runs.
        FuncActivityTpl[] unlocked =
        [
            .. role.World.Tables.Get<FuncActivityData>().GetAll()
                .Where(function => (oldState >> function.ActivityFunction & 1) == 0)
                .Where(function => function.Type == QuestCondition ? finishedQuests.Find(0, function.Value) >= 0 : function.Value <= level),
        ];
        if (unlocked.Length == 0)
            return;
        role.Set(ObjPropDefine.FuncActivityAwardState,
            role.Get(ObjPropDefine.FuncActivityAwardState, 0L) | BitsOf(
                unlocked.Where(static function => function.FuncUnlcokAward.Length > 0)));
        role.Set(ObjPropDefine.PropFunctionState, oldState | BitsOf(unlocked));
    }

    /// <summary>
    /// Shifts bind tighter than the bitwise operators: ids 1 and 3 give 2 | 8 = 10.
    /// </summary>
    private static long BitsOf(IEnumerable<FuncActivityTpl> functions) =>
        functions.Aggregate(0L, static (bits, function) => bits | 1L << function.ActivityFunction);

    private static void GiveAward(Player role, Request request)
    {
        int function = request.Int();
        long pending = role.Get(ObjPropDefine.FuncActivityAwardState, 0L);
        // The range check comes first because a shift of a long uses only the low six bits of its
        // count, so 64 would test bit 0.
        if (function is < 0 or > 63 || (pending >> function & 1) == 0)
            return;
        string award =
            role.World.Tables.Get<FuncActivityData>().GetAll().First(row => row.ActivityFunction == function).FuncUnlcokAward;
        // Checked before the bit is cleared, so an award that doesn't fit stays pending and can be
        // asked for again.
        if (!Bag.CanGive(role, award))
            return;
        role.Set(ObjPropDefine.FuncActivityAwardState, pending & ~(1L << function));
        Bag.Give(role, award);
        role.Send(CallbackDefine.SERVER_CUSTOMMSG_ACTIVATE_FUNCTION, 1, award);
    }
}
