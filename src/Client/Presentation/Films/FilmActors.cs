/*
 * Loads the bodies and things that a film's USeqDynamicUnits lists, and hangs them below the
 * film's node. AssembleModels chooses a look or a model path for each place; bodies then pass
 * through AddPerson or AddModel and end in Place, while things are handled by AddThing. Loads
 * answer through callbacks, so the caller has to wait for loadCount to come back to 0.
 * MoveChildObj comes after that, because it finds bodies by the names they got on arrival. The
 * film's node may be destroyed meanwhile, and the callbacks then destroy what they receive.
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

/// <summary>
/// Puts the actors into a film before it begins: bodies of their own, dressed like those whom they play. Who can't be had is left out, and
/// the film goes on without him.
/// </summary>
internal sealed class FilmActors(Node sequence)
{
    /// <summary>
    /// The value of sex and gender that picks the male lists; any other value picks the female
    /// ones.
    /// </summary>
    private const int Man = 1;

    /// <summary>Bodies and things that are still on their way.</summary>
    public int loadCount { get; private set; }

    private static CRoleObject? Role => ObjectManager.mRole;

    public void AssembleModels()
    {
        if (sequence.GetComponent<USeqDynamicUnits>() is not { } units)
            return;
        foreach (var place in units.mDynamicUnitList)
            Fill(place);
        foreach (var thing in units.childMObjs)
            AddThing(thing);
    }

    /// <summary>Some things belong into the hands of others.</summary>
    public static void MoveChildObj(Node sequence)
    {
        // "Hero/Hand/Sword" looks for Sword anywhere below the film and hangs it on Hero/Hand. An
        // entry is skipped if either of them is missing.
        foreach (string path in sequence.GetComponent<USeqDynamicUnits>().OrNull()?.childObjs ?? [])
        {
            var (parent, name) = Split(path);
            if (sequence.FindBelow(name) is { } thing && FindParent(sequence, parent) is { } carrier)
                thing.AttachTo(carrier);
        }
    }

    private void Fill(USeqDynamicUnit place)
    {
        switch (place.unitType)
        {
            case CGUnitType.MainRole:
                AddPlayer(place, Role);
                break;
            // Without a guest's look the place stays empty. An unknown model gives job 0, and so
            // no controller from the place's lists.
            case CGUnitType.Npc when Role?.Get<FilmGuest>().beHeadModel is { } look:
                AddPerson(place, look, TemplateManager.GetTemplateData<RoleInfoData>()?.Find(look.modelId)?.Job ?? 0);
                break;
            case CGUnitType.Escort:
                AddModel(place, Role?.Get<Escorts>().lastVan ?? "");
                break;
            case CGUnitType.StaticNpc:
                // A name with a slash counts as a whole path; a bare name is looked for among the
                // film models.
                AddModel(place, place.modelPath.Contains('/') ? place.modelPath : ResourceDefine.MovieModelsPath + place.modelPath);
                break;
            case CGUnitType.Master:
                AddOneOfTwo(place, CGMARelation.MASTER_ID);
                break;
            case CGUnitType.Apprentice:
                AddOneOfTwo(place, CGMARelation.APPRENTICE_ID);
                break;
            case CGUnitType.Monster:
                // Floor leads to monster, and monster to model. A gap anywhere on the way ends in
                // an empty path, which AddModel leaves out.
                int floor = Role?.Get<Tower>().towerRecordData.GetCurFloor() ?? 0;
                string monster = TemplateManager.GetTemplateData<PolishTowerData>()?.Find(floor)?.MonsterID ?? "";
                AddModel(place, TemplateManager.GetTemplateData<NpcClientData>()?.Find(monster)?.Resource ?? "");
                break;
        }
    }

    /// <summary>
    /// Found by name among the objects present, so it is null when nobody of that name is there.
    /// </summary>
    private static CGameObject? Partner =>
        Role?.Get<Mentoring>().maDialogName is { Length: > 0 } name
            ? ObjectManager.mObjects.Values.FirstOrDefault(one => one.Name == name)
            : null;

    /// <summary>The player, or his partner, of whom only the looks may be known.</summary>
    private void AddOneOfTwo(USeqDynamicUnit place, CGMARelation relation)
    {
        // The player takes the part that is his own relation. If his is APPRENTICE_ID, a Master
        // place goes to his partner, or to the guest's look when the partner isn't present.
        if (Role?.Get<Mentoring>().maRelation == relation)
            AddPlayer(place, Role);
        else if (Partner is { } partner)
            AddPlayer(place, partner);
        else if (Role?.Get<FilmGuest>().beHeadModel is { } look)
            AddPerson(place, look, TemplateManager.GetTemplateData<RoleInfoData>()?.Find(look.modelId)?.Job ?? 0);
    }

    private void AddPlayer(USeqDynamicUnit place, CGameObject? player)
    {
        if (player is not null)
            AddPerson(place, RoleModel.Of(player), player.job);
    }

    private void AddPerson(USeqDynamicUnit place, RoleModel look, int job)
    {
        if (look.modelId.Length == 0)
            return;
        // Counted before the request, so that a load answering at once can't bring the count below
        // zero.
        loadCount++;
        // Jobs count from 1, the lists from 0: job 2 takes the second controller. Job 0 or one
        // beyond the list gives null, and the body keeps the controller it came with.
        ModelLoader.LoadModelForCustom(
            new()
            {
                path = ResourceDefine.ObjectPath,
                strModel = look.modelId,
                sex = look.gender,
                clothId = look.clothModel,
                weaponId = look.weapenModel,
                callFunc = made => Place(place, made.fbxObj, look.name,
                    (look.gender == Man ? place.animationControlMale : place.animationControlFemale).ElementAtOrDefault(job - 1)),
            },
            bCacheObject: false);
    }

    private void AddModel(USeqDynamicUnit place, string model)
    {
        if (model.Length == 0)
            return;
        loadCount++;
        ResourceManagerEx.LoadModel(model, LoadedWeight.Middle, bCacheObject: false, poolName: null, (body, _) =>
        {
            // Set before Place, which keeps the scale a body arrives with. Persons don't come this
            // way and keep that of their model.
            if (body != null)
                body.LocalScale = place.unitScale;
            Place(place, body, "", controller: null);
        });
    }

    private void Place(USeqDynamicUnit place, Node? body, string? name, string? controller)
    {
        // Comes before every return, so a failed load also ends the wait.
        loadCount--;
        if (body == null)
            return;
        // The film ended while the body was loading, and nothing else would remove it.
        if (sequence == null)
        {
            DestroyUtils.GameDestory(body, cacheObject: false, poolName: "");
            return;
        }

        // Read before attaching and written back afterwards, so the new parent can't change the
        // scale.
        var size = body.LocalScale;
        body.AttachTo(sequence);
        (body.Name, body.LocalPosition, body.LocalEulerAngles, body.LocalScale) =
            (place.unitName, place.unitPos, place.unitEulerAngles, size);
        body.SetLayerRecursively(GameLayer.Layer_Default);
        body.Active = true;
        body.GetOrAddComponent<FbxEventListner>();
        body.GetOrAddComponent<FilmActor>();
        // This load isn't part of loadCount, so the film may start before the controller is there.
        if (!string.IsNullOrEmpty(controller))
            ResourceManagerEx.LoadAnim(ResourceDefine.MovieAnimPath + controller,
                loaded => Animate(body, loaded[0] as AnimatorController), args: null);
        // A name is shown only if the place wants one, the name is known and the body has a
        // HeadPoint. A default headNamePoint leaves that point where the model has it.
        if (place.needHeadName && !string.IsNullOrEmpty(name) && body.FindBelow("HeadPoint") is { } head)
        {
            if (place.headNamePoint != default)
                head.LocalPosition = place.headNamePoint;
            UIManager.CallPanelFunc<CGPanel>((window, _) => ((CGPanel)window).AddHeroInfo(name, head));
        }
    }

    private static void Animate(Node body, AnimatorController? controller)
    {
        // The body may have been destroyed while its controller was loading.
        if (body != null && controller != null && body.GetComponentBelow<Animator>(includeInactive: true) is { } animator)
            animator.Controller = controller;
    }

    private void AddThing(USeqChildUnit thing)
    {
        // Chosen by the player's own sex and job, whoever carries the thing. A missing or empty
        // entry means that he has no such thing.
        if (Role is not { } role
            || (role.sex == Man ? thing.childMale : thing.childFemale).ElementAtOrDefault(role.job - 1) is not { Length: > 0 } model)
            return;
        loadCount++;
        ResourceManagerEx.LoadModel(ResourceDefine.MovieModelsPath + model, LoadedWeight.Middle, bCacheObject: false, poolName: null,
            (made, _) =>
            {
                loadCount--;
                var (path, name) = Split(thing.path);
                if (made == null)
                    return;
                // The carrier is looked up on arrival, not at the request. Without it or the film,
                // the thing is destroyed instead of being left loose in the world.
                if (sequence == null || FindParent(sequence, path) is not { } parent)
                {
                    DestroyUtils.GameDestory(made, cacheObject: false, poolName: "");
                    return;
                }

                made.AttachTo(parent);
                (made.Name, made.LocalPosition) = (name, thing.childPos);
            });
    }

    /// <summary>
    /// Cuts at the last slash: "Hero/Hand/Sword" gives "Hero/Hand" and "Sword", while "Sword" alone
    /// gives an empty parent.
    /// </summary>
    private static (string Parent, string Name) Split(string path) =>
        path.LastIndexOf('/') is >= 0 and int slash ? (path[..slash], path[(slash + 1)..]) : ("", path);

    /// <summary>
    /// An empty path stands for the film's node itself.
    /// </summary>
    [LiveResult]
    private static Node? FindParent(Node sequence, string path) => path.Length == 0 ? sequence : sequence.FindChild(path);
}
