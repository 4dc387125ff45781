using System.IO;
using Orrin.Client.App;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Regions;
using Orrin.Engine.Assets;

namespace Orrin.Client.Resources;

public static partial class ResourceManagerEx
{
    private const string SceneEntry = "Scene.bytes";

    /// <summary>How far a scene's reader can step back. Loading a scene doesn't need it.</summary>
    private const int StepBackBytes = 8;

    /// <summary>The current scene's file, as the version list names it.</summary>
    private static string ListedScene => $"assetdata/{Config.sceneABPath}/scene.bytes.orrin3d";

    /// <inheritdoc cref="LoadSceneData(string, GameScene?, AssetCallBack?)"/>
    public static void LoadSceneData(string strScene, AssetCallBack? callback) => LoadSceneData(strScene, null, callback);

    /// <summary>
    /// Reads the file of the current scene at once. The callback gets the scene, or null if the file is missing or damaged.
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
                read = scene ?? new GameScene(createNew: false);
                read.Read(reader);
                read.loadTerrainTextureComplate = true;
            }
            catch (Exception error)
            {
                LogSystem.LogError("场景文件读取失败,请检查场景文件是否损坏。文件:", strScene, " ", error);
                // The caller's own scene can be read again; a destroyed one would never load.
                if (scene is null)
                    read?.Destroy();
                read = null;

                // Requests a new copy, so that the player can try again.
                DLCManager.RepairBundle(ListedScene, static _ => { });
            }
        }

        callback?.Invoke([read]);
    }

    /// <summary>The callback gets the region, or no arguments if its file is missing or empty.</summary>
    public static void LoadRegionData(string strRegion, GameScene scene, AssetCallBack? callback) =>
        LoadBytes(strRegion, "地域文件丢失 : ", "地域件为空 : ", "地域文件读取失败,请检查地域文件是否损坏。文件:", callback, bytes => Region.Read(bytes, scene));

    /// <summary>The archive of the current scene, downloaded or packaged. Null if the version list doesn't have it.</summary>
    private static ZipReader? OpenSceneArchive(string strScene)
    {
        if (Config.assetLoadFrom == AssetLoadFrom.Resource)
            return new ZipReader(Path.Combine(Config.mstrStreamedRootPath, AssetDefine.AssetDataPrefix + strScene + ".bytes"), SceneEntry,
                null, StepBackBytes);

        if (BundleManager.mResourceVersionList?.name2assets.GetValueOrDefault(ListedScene) is not { } file)
        {
            LogSystem.LogErrorFormat("can not find scene:{0} defined in RVL", ListedScene);
            return null;
        }

        return File.Exists(Config.GetLocalABPath(file.Path))
            ? ZipReader.ReadAtCache(Config.GetLocalABPath(file.Path), SceneEntry, null, StepBackBytes)
            : ZipReader.ReadAtStreaming($"{Config.assetbundleDirName}/{file.Path}", SceneEntry, null, StepBackBytes);
    }

    /// <summary>Loads a binary file. The callback gets the object that is read from it, or no arguments after a failure.</summary>
    private static void LoadBytes(
        string path, string missing, string empty, string damaged, AssetCallBack? callback, Func<byte[], object> read) =>
        LoadRes(path, args =>
        {
            object?[] answer = [];
            if ((args[0] as TextAsset).OrNull() is not { } file)
                LogSystem.LogError(missing, path);
            else if (file.Bytes.Length == 0)
                LogSystem.LogError(empty, path);
            else
                answer = TryRead(file.Bytes);
            callback?.Invoke(answer);

            object?[] TryRead(byte[] bytes)
            {
                try
                {
                    return [read(bytes)];
                }
                catch (Exception error)
                {
                    LogSystem.LogError(damaged, path, " ", error);
                    return [];
                }
            }
        }, LoadedWeight.High, TYPERES.ETE_CONFIG_BYTES);
}
