using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Dungeons;

/// <summary>The red dot for the awards in the chapters' dungeons.</summary>
[RedDot(typeof(ActivityRedPointTipper), 2)]
public sealed class SecretRedPointTipper() : RPTTreeNode(Kind.SecretRedPointTipper, FuncType.Secret)
{
    protected override void OnInit(CRoleObject role)
    {
        foreach (var (index, row) in (TemplateManager.GetTemplateData<SecretItemData>()?.GetAll() ?? [])
            .Where(static row => row.FirstStarPass.Length > 0).Index())
            AddChild(new SecretTabItemGiftRedPointTipper(row.ID), index);
    }
}

/// <summary>Lit while the award for the first full score in a dungeon is ready.</summary>
public sealed class SecretTabItemGiftRedPointTipper(int dungeon) : RPTTreeNode(funcType: FuncType.Secret)
{
    protected override void SetListeners(CRoleObject role) =>
        UpdateOn(role.Get<SecretScenes>().cloneSceneRecordData.Changed, news => news.Key == dungeon);

    protected override bool ShouldShow(CRoleObject role) =>
        role.Get<SecretScenes>().cloneSceneRecordData.GetValue(dungeon) is { HasFirstAward: true };
}
