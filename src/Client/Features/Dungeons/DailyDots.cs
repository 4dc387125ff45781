using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Dungeons;

/// <summary>
/// A root of its own: the daily dungeons, a dot for each kind of scene in the order of <see cref="SecretScenes.m_dailyZones"/>.
/// </summary>
public sealed class DailyRedPointTipper() : RPTTreeNode(Kind.DailyRedPointTipper, FuncType.Daily)
{
    protected override void OnInit(CRoleObject role)
    {
        foreach (var (place, mode) in SecretScenes.m_dailyZones.Keys.Index())
            AddChild(new DailyItemRedPointTipper(mode), place);
    }
}

/// <summary>The player can go into daily dungeons of a kind.</summary>
public sealed class DailyItemRedPointTipper(SceneMode mode) : RPTTreeNode(funcType: FuncType.Daily)
{
    protected override void SetListeners(CRoleObject role) =>
        Follow(role.Get<SecretScenes>().cloneSceneRecordData.OnRecordNewRowCallBackDelegate);

    protected override bool HasWork(CRoleObject role) =>
        role.Get<SecretScenes>().cloneSceneRecordData.GetUnlockByType().GetValueOrDefault(mode)?.lastTimes > 0;
}
