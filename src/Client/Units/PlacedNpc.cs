using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Scene;

namespace Orrin.Client.Units;

/// <summary>Somebody whom the scene's own table places. No server knows him, but he may offer a button to whoever comes near.</summary>
public sealed class PlacedNpc : GameObjectUnit
{
    private const string Glow = "EModel_TaskItem";
    private const float GlowScale = 4;

    private readonly NpcClientTpl? _npc;
    private Node? _glow;
    private bool _isGlowLoading;

    public PlacedNpc(int createID, TplSceneFuncNpc row) : base(createID)
    {
        specStaticUnitData = row;
        rotation = Angles.FromEuler(new(0, row.ay / Angles.DegreesToRadians, 0));
        _npc = TemplateManager.GetTemplateData<NpcFuncClientData>()?.GetTemplate(row.id);
        prePath = _npc?.Resource ?? "";
    }

    public TplSceneFuncNpc specStaticUnitData { get; }

    /// <summary>Tells again that he offers a button; to all nations, as the role may have changed sides.</summary>
    public void CheckAddToPosManager()
    {
        OfferButton(nation: 0);
        // Effects end with a lost connection, and the new role may be of another nation.
        UpdateEffectState(visible);
    }

    public override void Destroy()
    {
        EffectControl.DestroyEffect(_glow);
        _glow = null;
        base.Destroy();
    }

    public override void DestroyStaticIns()
    {
        if (ins != null)
            CheckPosManager.RemoveNpc(specStaticUnitData.id, "");
        base.DestroyStaticIns();
    }

    protected override void Place(Node model)
    {
        base.Place(model);
        model.Name = specStaticUnitData.id;
        model.SetLayerRecursively((ObjectManager.mRole?.groupID ?? -1) == -1 ? GameLayer.Layer_Monster : GameLayer.Layer_Invisible);
        OfferButton(_npc?.Nation ?? 0);
    }

    protected override void Appear(Node model)
    {
        model.Active = true;
        UpdateEffectState(enable: true);
    }

    protected override void Vanish(Node model)
    {
        model.Active = false;
        UpdateEffectState(enable: false);
    }

    /// <summary>What can be gathered glows for those who may take it.</summary>
    private void UpdateEffectState(bool enable)
    {
        if (_glow != null)
            _glow.Active = enable && CheckShowEff();
        else if (enable && !_isGlowLoading && CheckShowEff())
            LoadGlow();
    }

    private bool CheckShowEff() =>
        _npc is { Script: "BattleMaterialNpc" } npc && (npc.Nation == 0 || npc.Nation == ObjectManager.mRole?.Nation);

    private void LoadGlow()
    {
        _isGlowLoading = true;
        EffectControl.PlayEffect(Glow, GameScene.root.Node, glow =>
        {
            _isGlowLoading = false;
            if (destroyed)
            {
                EffectControl.DestroyEffect(glow);
                return;
            }
            _glow = glow;
            glow.Position = position;
            glow.LocalScale *= GlowScale;
            glow.Active = visible;
        });
    }

    private void OfferButton(int nation)
    {
        if (_npc is { } npc && TaskAcceptData.ButtonOf(npc) is { Length: > 0 } button)
            CheckPosManager.CheckNpcIsAdd(npc.ID, position, button, $"{GameSceneManager.sceneID}", _isAltarNPC: false, "",
                npc.CallBtnDis, bCheckY: false, nation);
    }
}
