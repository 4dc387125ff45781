using Orrin.Client.Resources;
using Orrin.Framework.Objects;

namespace Orrin.Client.Units;

/// <summary>Which sets somebody wears: "{model}_Head", "{model}_Body" and "{model}_Weapon".</summary>
public static partial class ModelLoader
{
    /// <summary>Dresses a body anew: clothes, weapon and head.</summary>
    /// <param name="callback">Runs when all parts have arrived, or those of a later dressing.</param>
    public static void LoadFashion(Node? root, CGameObject? DataObj, IGameSceneObject? SceneObj, Action? callback)
    {
        if (root == null || SceneObj == null || DataObj == null || DataObj.mFBX == null || bTaskModel(DataObj))
            return;
        DataObj.onDressed += callback;
        int order = ++DataObj.dressOrders;
        var model = DataObj.mFBX;
        string body = AssembleFashion(DataObj, SceneObj, RehandlePart.Body);
        string weapon = AssembleFashion(DataObj, SceneObj, RehandlePart.Weapon);
        if (DataObj.inFashionEditMode)
        {
            // What the player tries on stays until he has done.
            Finish();
            return;
        }

        if (weapon.Length == 0)
            model.GetComponent<CharacterCombineCustom>().OrNull()?.ChangeSkinMesh(null, RehandlePart.Weapon);
        LoadSets(model, [(RehandlePart.Head, HeadOf(body)), (RehandlePart.Body, body), (RehandlePart.Weapon, weapon)], Finish);

        void Finish()
        {
            if (order != DataObj.dressOrders || model == null || DataObj.mFBX != model)
                return;
            DataObj.CombineFBXMesh();
            var waiting = DataObj.onDressed;
            DataObj.onDressed = null;
            waiting?.Invoke();
        }
    }

    /// <summary>Hands sets to a model for its next merge. One that can't be had leaves on what is there.</summary>
    private static void LoadSets(Node model, (RehandlePart Part, string Name)[] sets, Action callback)
    {
        if (model.GetComponent<CharacterCombineCustom>() is not { } combiner)
        {
            callback();
            return;
        }

        int awaited = sets.Length;
        foreach (var (part, name) in sets)
        {
            var isWanted = combiner.Order(part);
            LoadSet(name, set =>
            {
                if (set != null && isWanted())
                    combiner.ChangeSkinMesh(set, part);
                if (--awaited == 0)
                    callback();
            });
        }
    }

    /// <summary>Empty for nothing: low models have their clothes on for good, and so have those whose sex isn't known.</summary>
    private static string AssembleFashion(CGameObject obj, IGameSceneObject data, RehandlePart part)
    {
        string id = part switch
        {
            RehandlePart.Weapon => obj.weaponIdForFashion = TextOf(data, ObjPropDefine.PropWeapon),
            _ => obj.bodyIdForFashion = TextOf(data, ObjPropDefine.PropCloth),
        };
        if (obj.sex == 0 || obj.mDynamicUnit?.fbxType == FBXType.LD)
            return "";
        if (obj.RandomAssemble && obj is CNpcObject { mNpcInfo: { } row })
            return RandomAssembleFashion(obj, part, row.Resource.Contains("Fashion"));
        if (part == RehandlePart.Weapon && CNpcObject.bCheckShowStreet(obj))
            return "";
        if (id.Length == 0 && part == RehandlePart.Weapon)
            id = TemplateManager.GetTemplateData<GuideModelData>()?.Find($"{obj.job}")?.Weapon ?? "";
        if (id.Length == 0 && part == RehandlePart.Weapon && !CNpcObject.bBattleNpc(obj))
            return "";
        return NameSet(id, obj.sex, TextOf(data, ObjPropDefine.PropResource), part);
    }

    /// <summary>The set of an item, of a fashion or, without either, of the model itself.</summary>
    private static string NameSet(string id, int sex, string model, RehandlePart part)
    {
        if (id.StartsWith("equip", StringComparison.OrdinalIgnoreCase))
            id = TemplateManager.GetTemplateData<EquipClientData>()?.GetEquipModelPath(id, sex) ?? "";
        return $"{(id.Length > 0 ? id : model)}_{part}";
    }

    /// <summary>Some clothes come with a head that fits them.</summary>
    private static string HeadOf(string body) =>
        TemplateManager.GetTemplateData<FashionMatchData>()?.ItemsWithBodySetName.GetValueOrDefault(body)?.FashionHead ?? "";

    /// <summary>Answers null when there is no name or no such set.</summary>
    private static void LoadSet(string name, Action<SkinMeshInfoSet?> answer)
    {
        if (name.Length == 0)
        {
            answer(null);
            return;
        }

        ResourceManagerEx.LoadFashionData(name, loaded =>
        {
            var set = loaded[0] as SkinMeshInfoSet;
            if (Instance.Get<CharacterCombineControl>().OrNull() is { } control)
                control.UpdateCacheQue(set);
            else
                DestroyUtils.AssetDestroy(set);
            answer(set);
        });
    }

    private static string AssembleFbxForCustomNPC(CGameObject obj) => GameConfigManager.GetStrVal($"fbx_{KindOf(obj)}".ToLowerInvariant());

    /// <param name="isChosen">Takes one of the list that the game's constants give; otherwise the model's own.</param>
    private static string RandomAssembleFashion(CGameObject obj, RehandlePart part, bool isChosen) =>
        isChosen
            ? OneOf(GameConfigManager.GetStrVal($"{part}_{KindOf(obj)}".ToLowerInvariant()))
            : $"{AssembleFbxForCustomNPC(obj)}_{part}";

    private static string KindOf(CGameObject obj) => $"{(RoleJob)obj.job}_{(obj.sex == 1 ? "male" : "female")}";

    private static string OneOf(string list)
    {
        string[] choices = list.Split(',', StringSplitOptions.RemoveEmptyEntries);
        return choices.Length == 0 ? "" : choices[Random.Shared.Next(choices.Length)];
    }
}
