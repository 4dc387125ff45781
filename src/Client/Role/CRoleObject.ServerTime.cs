using Orrin.Client.Features.GuildWar;
using Orrin.Client.Features.Shop;
using Orrin.Client.Messages;

namespace Orrin.Client.Role;

/// <summary>Work that has to wait until the server's time is known.</summary>
public partial class CRoleObject
{
    private const string DelaySyncServerTime = "DelaySyncServerTime";

    /// <summary>The client asks for the day's guild war only after this hour.</summary>
    public int server_fresh_time = 5;

    private void RequestServerTime()
    {
        UtilTools.CorrectionTime.Add(FirstSyncServerTime);
        TimerManager.AddTimer(DelaySyncServerTime, 0.5, _ => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GET_SERVERTIME));
    }

    private void FirstSyncServerTime(long now)
    {
        StopWaitingForServerTime();
        Run(
        [
            () => Changes(ObjPropDefine.CardPickedFlag).Raise(this),
            Get<DeathGifts>().CorrectDeathGiftTime,
            Get<GuildWars>().RequestWarState,
        ]);
    }

    private void StopWaitingForServerTime() => UtilTools.CorrectionTime.Remove(FirstSyncServerTime);
}
