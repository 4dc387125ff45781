using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The treasure chests from which the player draws.</summary>
public sealed class SnatchTreasures : RoleFeature
{
    public readonly SnatchTreasureRecordData SnatchTreasureData = new();

    /// <summary>Raised with the prizes of a draw. Empty if the draw was refused.</summary>
    public Listeners<string> snatchTreasureAwardCallback { get; } = new();

    public static IReadOnlyList<SnatchTresureTpl> Chests => TemplateManager.GetTemplateData<SnatchTresureData>()?.GetAll() ?? [];

    public override void OnEnter()
    {
        Mirror(SnatchTreasureData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SNATCH_TREASURE, SnatchTreasureS2CMsg.SNATCH_TREASURE_AWARD, OnSnatchTreasureAward);
    }

    public static void SnatchTreasureOne(int type) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SNATCH_TREASURE, SnatchTreasureC2SMsg.SNATCH_TREASURE_ONE, type);

    public static void SnatchTreasureTen(int type) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_SNATCH_TREASURE, SnatchTreasureC2SMsg.SNATCH_TREASURE_TEN, type);

    /// <summary>Whether a single draw is free. The server may have no record before the first draw.</summary>
    public bool IsFree(SnatchTresureTpl chest) =>
        chest.DailyFreeTimes > 0 && !(UtilTools.tick < SnatchTreasureData.GetValue(chest.Type)?.nextFreeTime);

    private void OnSnatchTreasureAward(MessageValues message) => snatchTreasureAwardCallback.Raise(message.HasMore ? message.Text() : "");
}
