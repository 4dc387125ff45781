namespace Orrin.Client.Resources;

/// <summary>Shows a bundle's uses as a node of the scene tree. Not used.</summary>
public sealed class LoadABDebugger : Component
{
    public string abName { get; private set; } = "";

    public int refCount { get; private set; }

    /// <summary>Seconds.</summary>
    public float finishLoadTime { get; private set; }

    public void SetName(string abName)
    {
        this.abName = abName;
        Node.Name = "AssetBundleLoad - " + abName;
    }

    public void AddRefCount() => refCount++;

    public void DelRefCount() => refCount = Math.Max(0, refCount - 1);

    public void SetFinishLoadTime(float finshLoadTime) => finishLoadTime = finshLoadTime;

    public void Release() => Node.Destroy();
}

/// <summary>Shows an asset's uses as a node of the scene tree. Not used.</summary>
public sealed class LoadAssetDebugger : Component
{
    public int refCount { get; private set; }

    public void SetName(string assetName, bool isForeverCache) =>
        Node.Name = "AssetLoad - " + assetName + (isForeverCache ? " - Forever" : "");

    public void AddRefCount() => refCount++;

    public void DelRefCount() => refCount--;

    public void Release() => Node.Destroy();
}
