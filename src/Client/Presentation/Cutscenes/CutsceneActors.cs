/*
 * Fills a cutscene's node with the characters and props that its USeqDynamicUnits lists, with
 * looks taken from the role, another player, the guest or template data. AssembleModels starts the
 * loads, and each one raises loadCount until its callback lowers it, so that CutscenePlayback can
 * wait for zero. PlaceActor and the callback in AddProp attach what arrives, or destroy it if the
 * sequence is gone by then. MoveChildObj comes after that wait, because it searches the sequence
 * for nodes by name.
 */
using Orrin.Client.Features;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Friends;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using Orrin.Client.Units;
using Orrin.Engine.Animation;
using static Orrin.Client.Presentation.USeqDynamicUnits;

namespace Orrin.Client.Presentation;

/// <summary>Loads the actors and props of a cutscene. Those whose model can't be loaded are left out.</summary>
internal sealed class CutsceneActors(Node sequence)
{
    /// <summary>
    /// Compared with both the role's sex and a look's gender; any other value selects the female
    /// lists.
    /// </summary>
    private const int Male = 1;

    /// <summary>Actors and props that are still loading.</summary>
    public int loadCount { get; private set; }

    private static CRoleObject? Role => ObjectManager.mRole;

    public void AssembleModels()
    {
        if (sequence.GetComponent<USeqDynamicUnits>() is not { } units)
            return;
        foreach (var unit in units.mDynamicUnitList)
            AddActor(unit);
        foreach (var prop in units.childMObjs)
            AddProp(prop);
    }

    /// <summary>Attaches props to the nodes that carry them.</summary>
    public static void MoveChildObj(Node sequence)
    {
        foreach (string path in sequence.GetComponent<USeqDynamicUnits>().OrNull()?.childObjs ?? [])
        {
            // "Hero/Hand/Sword" moves the node "Sword", wherever it is below the sequence, to the
            // node at "Hero/Hand". If either is missing, nothing moves.
            var (parent, name) = Split(path);
            if (sequence.FindBelow(name) is { } prop && FindParent(sequence, parent) is { } carrier)
                prop.AttachTo(carrier);
        }
    }

    private void AddActor(USeqDynamicUnit unit)
    {
        // A unit that matches no case, such as an Npc while there is no guest, adds nothing and
        // isn't counted as loading.
        switch (unit.unitType)
        {
            case CGUnitType.MainRole:
                AddPlayer(unit, Role);
                break;
            case CGUnitType.Npc when Role?.Get<CutsceneGuest>().beHeadModel is { } look:
                AddPerson(unit, look, TemplateManager.GetTemplateData<RoleInfoData>()?.Find(look.modelId)?.Job ?? 0);
                break;
            case CGUnitType.Escort:
                AddModel(unit, Role?.Get<Escorts>().lastVan ?? "");
                break;
            case CGUnitType.StaticNpc:
                // A path with a slash is used as it stands; a bare name is looked up in the folder
                // of cutscene models.
                AddModel(unit, unit.modelPath.Contains('/') ? unit.modelPath : ResourceDefine.MovieModelsPath + unit.modelPath);
                break;
            case CGUnitType.Master:
                AddMasterOrApprentice(unit, CGMARelation.MASTER_ID);
                break;
            case CGUnitType.Apprentice:
                AddMasterOrApprentice(unit, CGMARelation.APPRENTICE_ID);
                break;
            case CGUnitType.Monster:
                // The current tower floor leads to a monster ID, and that to a model. If any link
                // is missing the result is an empty string, which AddModel skips.
                int floor = Role?.Get<Tower>().towerRecordData.GetCurFloor() ?? 0;
                string monster = TemplateManager.GetTemplateData<PolishTowerData>()?.Find(floor)?.MonsterID ?? "";
                AddModel(unit, TemplateManager.GetTemplateData<NpcClientData>()?.Find(monster)?.Resource ?? "");
                break;
        }
    }

    private static CGameObject? OtherPlayer =>
        Role?.Get<Mentoring>().maDialogName is { Length: > 0 } name
            ? ObjectManager.mObjects.Values.FirstOrDefault(other => other.Name == name)
            : null;

    /// <summary>
    /// Adds a master or an apprentice, who is the role or the other player. If that player isn't in the scene, the actor looks like the
    /// <see cref="CutsceneGuest"/>.
    /// </summary>
    private void AddMasterOrApprentice(USeqDynamicUnit unit, CGMARelation relation)
    {
        // If the role is the master, the Master unit looks like the role, and the Apprentice unit
        // like the other player or the guest.
        if (Role?.Get<Mentoring>().maRelation == relation)
            AddPlayer(unit, Role);
        else if (OtherPlayer is { } other)
            AddPlayer(unit, other);
        else if (Role?.Get<CutsceneGuest>().beHeadModel is { } look)
            AddPerson(unit, look, TemplateManager.GetTemplateData<RoleInfoData>()?.Find(look.modelId)?.Job ?? 0);
    }

    private void AddPlayer(USeqDynamicUnit unit, CGameObject? player)
    {
        if (player is not null)
            AddPerson(unit, RoleModel.Of(player), player.job);
    }

    private void AddPerson(USeqDynamicUnit unit, RoleModel look, int career)
    {
        // This must return before loadCount rises, since no callback would lower it again.
        if (look.modelId.Length == 0)
            return;
        // Counted before the request, so that the count is right even if the callback runs at
        // once.
        loadCount++;
        // Careers count from 1, so career 2 takes the second controller. Career 0, used when the
        // look has no template row, gives index -1 and so no controller.
        ModelLoader.LoadModelForCustom(
            new()
            {
                path = ResourceDefine.ObjectPath,
                strModel = look.modelId,
                sex = look.gender,
                clothId = look.clothModel,
                weaponId = look.weapenModel,
                callFunc = made => PlaceActor(unit, made.fbxObj, look.name,
                    (look.gender == Male ? unit.animationControlMale : unit.animationControlFemale).ElementAtOrDefault(career - 1)),
            },
            bCacheObject: false);
    }

    private void AddModel(USeqDynamicUnit unit, string model)
    {
        if (model.Length == 0)
            return;
        loadCount++;
        ResourceManagerEx.LoadModel(model, LoadedWeight.Middle, bCacheObject: false, poolName: null, (body, _) =>
        {
            // Set before PlaceActor, which reads the scale and keeps it.
            if (body != null)
                body.LocalScale = unit.unitScale;
            PlaceActor(unit, body, "", controller: null);
        });
    }

    private void PlaceActor(USeqDynamicUnit unit, Node? body, string? name, string? controller)
    {
        // Lowered ahead of the checks, so that a failed load also counts as finished and doesn't
        // hold up the cutscene until its timeout.
        loadCount--;
        if (body == null)
            return;
        // The playback can be destroyed during the load. The body then has no parent that would
        // remove it, so it is destroyed here.
        if (sequence == null)
        {
            DestroyUtils.GameDestory(body, cacheObject: false, poolName: "");
            return;
        }

        // Read before attaching and written back afterwards, so that the actor keeps its own local
        // scale under the new parent.
        var size = body.LocalScale;
        body.AttachTo(sequence);
        (body.Name, body.LocalPosition, body.LocalEulerAngles, body.LocalScale) =
            (unit.unitName, unit.unitPos, unit.unitEulerAngles, size);
        body.SetLayerRecursively(GameLayer.Layer_Default);
        body.Active = true;
        body.GetOrAddComponent<FbxEventListner>();
        // QTEPanel finds an actor by the name set above and makes it act through this component.
        body.GetOrAddComponent<CutsceneActor>();
        // This load isn't part of loadCount, so the cutscene may start before the controller
        // arrives.
        if (!string.IsNullOrEmpty(controller))
            ResourceManagerEx.LoadAnim(ResourceDefine.MovieAnimPath + controller,
                loaded => Animate(body, loaded[0] as AnimatorController), args: null);
        if (unit.needHeadName && !string.IsNullOrEmpty(name) && body.FindBelow("HeadPoint") is { } head)
        {
            if (unit.headNamePoint != default)
                head.LocalPosition = unit.headNamePoint;
            UIManager.CallPanelFunc<CGPanel>((window, _) => ((CGPanel)window).AddHeroInfo(name, head));
        }
    }

    private static void Animate(Node body, AnimatorController? controller)
    {
        // The body may have been destroyed during the load. Inactive nodes are included because
        // the sequence stays inactive until it plays.
        if (body != null && controller != null && body.GetComponentBelow<Animator>(includeInactive: true) is { } animator)
            animator.Controller = controller;
    }

    private void AddProp(USeqChildUnit prop)
    {
        if (Role is not { } role
            || (role.sex == Male ? prop.childMale : prop.childFemale).ElementAtOrDefault(role.job - 1) is not { Length: > 0 } model)
            return;
        loadCount++;
        ResourceManagerEx.LoadModel(ResourceDefine.MovieModelsPath + model, LoadedWeight.Middle, bCacheObject: false, poolName: null,
            (made, _) =>
            {
                loadCount--;
                var (path, name) = Split(prop.path);
                if (made == null)
                    return;
                // The parent is looked up only when the model arrives, so it has to be in the
                // sequence by then; otherwise the prop is destroyed.
                if (sequence == null || FindParent(sequence, path) is not { } parent)
                {
                    DestroyUtils.GameDestory(made, cacheObject: false, poolName: "");
                    return;
                }

                made.AttachTo(parent);
                (made.Name, made.LocalPosition) = (name, prop.childPos);
            });
    }

    /// <summary>
    /// "A/B/C" gives ("A/B", "C"), and "C" gives ("", "C"), where the empty parent stands for the
    /// sequence itself.
    /// </summary>
    private static (string Parent, string Name) Split(string path) =>
        path.LastIndexOf('/') is >= 0 and int slash ? (path[..slash], path[(slash + 1)..]) : ("", path);

    [LiveResult]
    private static Node? FindParent(Node sequence, string path) => path.Length == 0 ? sequence : sequence.FindChild(path);
}
