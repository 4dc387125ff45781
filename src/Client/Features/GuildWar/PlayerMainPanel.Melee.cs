namespace Orrin.Client.MainView;

// The melee of the guilds.
public partial class PlayerMainPanel
{
    private void SetMeleeOrgRank(params object?[] args) => Unbuilt.Here();

    private void SetMeleeBossRank(params object?[] args) => Unbuilt.Here();

    private void ChangeMeleeLeftBossInfo(params object?[] args) => Unbuilt.Here();

    private void MeleeCorrectTime(params object?[] args) => Unbuilt.Here();

    private void InitMeleeLeftFlag(string propName) => Unbuilt.Here();

    private void OnFightStateCallBack(string propName) => Unbuilt.Here();
}
