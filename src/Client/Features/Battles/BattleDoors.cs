using System.Numerics;
using Orrin.Client.Combat;
using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;

namespace Orrin.Client.Features.Battles;

/// <summary>
/// The barriers that keep both sides in their forts until a battle begins: neither the role nor its ways lead through one, and something
/// can be seen there. They end with the scene.
/// </summary>
public sealed class BattleDoors : RoleFeature
{
    private const string Body = "Prefabs/Other/RoleRoot";

    /// <summary>The barriers that stand, by their rows in the table "CampBattlePass".</summary>
    public Dictionary<int, DynamicUnit> DynamicList { get; } = [];

    /// <summary>What shows them.</summary>
    public Dictionary<int, Node> EffectList { get; } = [];

    public override void OnLeave() => OverDoor();

    /// <summary>Raises all of a kind: 2 of the battle for an area, 3 at the border, 4 of the melee.</summary>
    public void StartDoor(int type) => StartDoor(TemplateManager.GetTemplateData<CampBattlePassData>()?.GetDataByType(type) ?? []);

    /// <summary>Raises those of them that aren't up yet.</summary>
    public void StartDoor(List<CampBattlePassTpl> rows)
    {
        foreach (var row in rows)
        {
            if (DynamicList.ContainsKey(row.ID) || GameSceneManager.scene is not { } scene)
                continue;
            var place = UtilTools.ParseVector3(row.oriEffectPos);
            var body = scene.CreateDynamicUnit(place, Body);
            body.grids = MapCollisionManager.GetMapCollisionInfo(row.MapCollisionId)?.mapCollision is { } cells
                ? TemplateUtilTools.ParseInts(cells)
                : null;
            body.noNeedShadowNPC = true;
            body.SetCustomCollision(true);
            DynamicList.Add(row.ID, body);
            ResourceManagerEx.LoadRes(row.EffectPath, loaded => ShowEffect(row, body, loaded[0]), LoadedWeight.Low, TYPERES.ETE_PREFAB);
        }
    }

    /// <summary>Takes all away.</summary>
    public void OverDoor()
    {
        foreach (int id in DynamicList.Keys.ToArray())
            Open(id);
    }

    /// <summary>Takes those away that a row of the table "PlunderBattlePass" names.</summary>
    public void OverDoor(int index)
    {
        foreach (int id in TemplateUtilTools.Numbers(TemplateManager.GetTemplateData<PlunderBattlePassData>()?.Find(index)?.PassIDs ?? ""))
            Open(id);
    }

    /// <summary>The role has fallen in a battle in which it can choose where to rise.</summary>
    internal static void OnMsgOpenDeadPromptPanel(MessageValues read)
    {
        int cost = read.Int();
        UIManager.CreatePanel<DeadPromptPanel>(window => window.ShowKilledContent(new("", 2, "", cost)));
    }

    /// <summary>It has risen again.</summary>
    internal void OnMsgCloseDeadPromptPanel()
    {
        EffectControl.PlayEffect("EModel_Revive", Role, -1, 1, 0, null);
        GameSceneManager.SetCameraImmidietely();
        UIManager.HidePanel<DeadPromptPanel>();
    }

    private void Open(int id)
    {
        if (DynamicList.Remove(id, out var body))
        {
            body.SetCustomCollision(false);
            GameSceneManager.scene?.RemoveDynamicUnit(body, cache: true, immediately: false);
        }
        if (EffectList.Remove(id, out var effect))
            effect.Destroy();
    }

    /// <summary>It may have been opened, or shut anew, while this was on its way.</summary>
    private void ShowEffect(CampBattlePassTpl row, DynamicUnit body, object? loaded)
    {
        if (DynamicList.GetValueOrDefault(row.ID) != body || EffectList.ContainsKey(row.ID)
            || CacheObjects.Instantiate(loaded) is not { } effect)
            return;
        var place = UtilTools.ParseVector3(row.oriEffectPos);
        effect.LocalScale = new Vector3(row.EffectXScale, 1, 1);
        effect.EulerAngles = new Vector3(0, row.EffectYRot, 0);
        effect.Position = place with { Y = GameSceneManager.scene?.SampleHeight(place, interpolation: true) ?? place.Y };
        effect.Active = true;
        EffectList.Add(row.ID, effect);
    }
}
