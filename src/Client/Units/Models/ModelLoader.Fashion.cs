using Orrin.Client.Resources;
using Orrin.Framework.Objects;

namespace Orrin.Client.Units;

/// <summary>Loads the sets of a character's parts: head, clothes and weapon.</summary>
public static partial class ModelLoader
{
    /// <summary>Dresses a model: clothes, weapon and head.</summary>
    /// <param name="callback">Called when this request or a later one has dressed the model.</param>
    public static void LoadFashion(Node? root, CGameObject? DataObj, IGameSceneObject? SceneObj, Action? callback)
    {
        if (root == null || SceneObj == null || DataObj == null || DataObj.mFBX == null || bTaskModel(DataObj))
            return;
        DataObj.onDressed += callback;
        int request = ++DataObj.dressRequests;
        var model = DataObj.mFBX;
        string bodySet = AssembleFashion(DataObj, SceneObj, RehandlePart.Body);
        string weaponSet = AssembleFashion(DataObj, SceneObj, RehandlePart.Weapon);
        if (DataObj.inFashionEditMode)
        {
            // Clothes that the player tries on stay until the end of the fitting.
            Finish();
            return;
        }

        if (weaponSet.Length == 0)
            model.GetComponent<CharacterCombineCustom>().OrNull()?.ChangeSkinMesh(null, RehandlePart.Weapon);
        LoadSets(model, [(RehandlePart.Head, HeadOf(bodySet)), (RehandlePart.Body, bodySet), (RehandlePart.Weapon, weaponSet)], Finish);

        void Finish()
        {
            if (request != DataObj.dressRequests || model == null || DataObj.mFBX != model)
                return;
            DataObj.CombineFBXMesh();
            var waiting = DataObj.onDressed;
            DataObj.onDressed = null;
            waiting?.Invoke();
        }
    }

    /// <summary>Loads sets for the next merge of a model. If one is missing, the current part stays.</summary>
    private static void LoadSets(Node model, (RehandlePart Part, string Name)[] sets, Action callback)
    {
        if (model.GetComponent<CharacterCombineCustom>() is not { } combiner)
        {
            callback();
            return;
        }

        int pending = sets.Length;
        foreach (var (part, name) in sets)
        {
            var isWanted = combiner.StartRequest(part);
            LoadSet(name, set =>
            {
                if (set != null && isWanted())
                    combiner.ChangeSkinMesh(set, part);
                if (--pending == 0)
                    callback();
            });
        }
    }

    /// <summary>
    /// The name of the set; empty for none. Simple models can't change clothes, and neither can those whose sex is unknown.
    /// </summary>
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
        return SetNameFor(id, obj.sex, TextOf(data, ObjPropDefine.PropResource), part);
    }

    /// <summary>The set for an item or a fashion; without either, that of the model itself.</summary>
    private static string SetNameFor(string id, int sex, string model, RehandlePart part)
    {
        if (id.StartsWith("equip", StringComparison.OrdinalIgnoreCase))
            id = TemplateManager.GetTemplateData<EquipClientData>()?.GetEquipModelPath(id, sex) ?? "";
        return $"{(id.Length > 0 ? id : model)}_{part}";
    }

    /// <summary>The head that belongs to some clothes; else empty.</summary>
    private static string HeadOf(string bodySet) =>
        TemplateManager.GetTemplateData<FashionMatchData>()?.ItemsWithBodySetName.GetValueOrDefault(bodySet)?.FashionHead ?? "";

    /// <summary>The result is null when there is no name or no such set.</summary>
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

    /// <param name="isChosen">True picks a random set from the game's configuration; false takes the model's own set.</param>
    private static string RandomAssembleFashion(CGameObject obj, RehandlePart part, bool isChosen) =>
        isChosen
            ? PickRandom(GameConfigManager.GetStrVal($"{part}_{KindOf(obj)}".ToLowerInvariant()))
            : $"{AssembleFbxForCustomNPC(obj)}_{part}";

    private static string KindOf(CGameObject obj) => $"{(RoleJob)obj.job}_{(obj.sex == 1 ? "male" : "female")}";

    private static string PickRandom(string list)
    {
        string[] choices = list.Split(',', StringSplitOptions.RemoveEmptyEntries);
        return choices.Length == 0 ? "" : choices[Random.Shared.Next(choices.Length)];
    }
}
