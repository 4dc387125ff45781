using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Dungeons;

/// <summary>
/// A separate root for the daily dungeons, with a dot for each kind of scene in the order of <see cref="SecretScenes.m_dailyZones"/>.
/// </summary>
public sealed class DailyRedPointTipper() : RPTTreeNode(Kind.DailyRedPointTipper, FuncType.Daily)
{
    protected override void OnInit(CRoleObject role)
    {
        foreach (var (index, mode) in SecretScenes.m_dailyZones.Keys.Index())
            AddChild(new DailyItemRedPointTipper(mode), index);
    }
}

/// <summary>Lit while the player has runs left in a kind of daily dungeon.</summary>
public sealed class DailyItemRedPointTipper(SceneMode mode) : RPTTreeNode(funcType: FuncType.Daily)
{
    protected override void SetListeners(CRoleObject role) =>
        UpdateOn(role.Get<SecretScenes>().cloneSceneRecordData.OnRecordNewRowCallBackDelegate);

    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<SecretScenes>().cloneSceneRecordData.GetUnlockByType().GetValueOrDefault(mode)?.lastTimes > 0;
}
