using System.IO;
using Orrin.Client.App;
using Orrin.Client.Scene;
using Orrin.Engine;
using Orrin.Engine.Assets;
using Orrin.Framework.Tools;

namespace Orrin.Client.Resources;

public static partial class ResourceManagerEx
{
    private const string SceneEntry = "Scene.bytes";

    /// <summary>A scene's reader looks at a tag of four bytes and steps back.</summary>
    private const int StepBack = 8;

    /// <inheritdoc cref="LoadSceneData(string, GameScene?, AssetCallBack?)"/>
    public static void LoadSceneData(string strScene, AssetCallBack? callback) => LoadSceneData(strScene, null, callback);

    /// <summary>
    /// Reads the file of the current scene at once. The answer is the scene, or null when the file is missing or damaged: the caller must not
    /// go on as if it were loaded.
    /// </summary>
    public static void LoadSceneData(string strScene, GameScene? scene, AssetCallBack? callback)
    {
        GameScene? read = null;
        using (var archive = OpenSceneArchive(strScene))
        {
            if (archive == null)
            {
                callback?.Invoke([null]);
                return;
            }

            try
            {
                if (!archive.CanRead)
                    throw new InvalidDataException("bad zip file.");
                using var reader = new BinaryReader(archive);
                read = scene ?? new GameScene();
                read.Read(reader, 0);
                read.loadTerrainTextureComplate = true;
            }
            catch (Exception error)
            {
                LogSystem.LogError("场景文件读取失败,请检查场景文件是否损坏。文件:", strScene, " ", error);
                read = null;
            }
        }

        callback?.Invoke([read]);
    }

    /// <summary>The answer is the region, or nothing at all when its file is missing or empty.</summary>
    public static void LoadRegionData(string strRegion, AssetCallBack? callback) =>
        LoadBytes(strRegion, "地域文件丢失 : ", "地域件为空 : ", "地域文件读取失败,请检查地域文件是否损坏。文件:", callback, bytes =>
        {
            var region = new Region();
            return (region, () => region.Read(bytes));
        });

    /// <summary>Reads a scene's terrain into the scene. The answer is the terrain, or nothing at all when its file is missing or empty.</summary>
    public static void LoadTerrainData(string strTerrain, GameScene scene, AssetCallBack? callback) =>
        LoadBytes(strTerrain, "地形文件丢失 : ", "地形文件为空 : ", "地形文件读取失败,请检查地域文件是否损坏。文件:", callback,
            bytes => (scene.terrainData, () => scene.terrainData.Read(bytes)));

    /// <summary>Makes the far view of a tile. The answer is its node, or nothing at all when its file is missing or empty.</summary>
    public static void LoadLODTerrainData(string strTerrain, AssetCallBack? callback)
    {
        LODTerrainData? data = null;
        LoadBytes(strTerrain, "地形文件丢失 : ", "地形文件为空 : ", "地形文件读取失败,请检查地域文件是否损坏。文件:",
            args => callback?.Invoke(args.Length == 0 ? [] : [LODTerrain.CreateTerrainGameObject(data!)]),
            bytes => (data = new LODTerrainData(), () => data.Read(bytes)));
    }

    /// <summary>The downloaded archive of the current scene or that which came with the program; null when no list names it.</summary>
    private static ZipReader? OpenSceneArchive(string strScene)
    {
        if (Config.assetLoadFrom == AssetLoadFrom.Resource)
            return new ZipReader(Path.Combine(Config.mstrStreamedRootPath, AssetDefine.AssetDataPrefix + strScene + ".bytes"), SceneEntry, null, StepBack);

        string listed = $"assetdata/{Config.sceneABPath}/scene.bytes.orrin3d";
        if (BundleManager.mResourceVersionList?.name2assets.GetValueOrDefault(listed) is not { } file)
        {
            LogSystem.LogErrorFormat("can not find scene:{0} defined in RVL", listed);
            return null;
        }

        return File.Exists(Config.GetLocalABPath(file.Path))
            ? ZipReader.ReadAtCache(Config.GetLocalABPath(file.Path), SceneEntry, null, StepBack)
            : ZipReader.ReadAtStreaming($"{Config.assetbundleDirName}/{file.Path}", SceneEntry, null, StepBack);
    }

    /// <summary>Loads a file of bytes and reads it into an object, which is the answer even when it could be read only in part.</summary>
    private static void LoadBytes(
        string path, string missing, string empty, string damaged, AssetCallBack? callback, Func<byte[], (object Target, Action Read)> make) =>
        LoadRes(path, args =>
        {
            if ((args[0] as TextAsset).OrNull() is not { } file)
            {
                callback?.Invoke([]);
                LogSystem.LogError(missing, path);
                return;
            }

            if (file.Bytes.Length == 0)
            {
                callback?.Invoke([]);
                LogSystem.LogError(empty, path);
                return;
            }

            var (target, read) = make(file.Bytes);
            try
            {
                read();
            }
            catch (Exception error)
            {
                LogSystem.LogError(damaged, path, " ", error);
            }

            callback?.Invoke(target);
        }, LoadedWeight.High, TYPERES.ETE_CONFIG_BYTES);
}
