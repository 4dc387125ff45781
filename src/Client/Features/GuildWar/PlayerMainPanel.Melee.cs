/*
 * Connects the main window to a melee of the guilds: ListenToMelee subscribes one handler each to
 * its general news, its boss ranking and its guard news.
 */
using Orrin.Client.Features.GuildWar;

namespace Orrin.Client.MainView;

// The melee of the guilds.
public partial class PlayerMainPanel
{
    private void SetMeleeOrgRank(Melee melee) => Unbuilt.Here();

    private void SetMeleeBossRank(Melee melee) => Unbuilt.Here();

    private void ChangeMeleeLeftBossInfo(Melee melee) => Unbuilt.Here();

    private void MeleeCorrectTime(long now) => Unbuilt.Here();

    private void InitMeleeLeftFlag(string propName) => Unbuilt.Here();

    private void OnFightStateCallBack(string propName) => Unbuilt.Here();

    /// <summary>
    /// The window is given as owner of the three subscriptions, and each handler receives the Melee
    /// itself.
    /// </summary>
    private void ListenToMelee(Melee melee)
    {
        melee.meleeInfoCallBack.Add(this, SetMeleeOrgRank);
        melee.meleeBossRankCallBack.Add(this, SetMeleeBossRank);
        melee.meleeGuardInfoCallBack.Add(this, ChangeMeleeLeftBossInfo);
    }
}
