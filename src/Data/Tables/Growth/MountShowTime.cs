/*
 * Collects the scenes in which roles may ride: OnRowFinished turns a row's SceneID into a number
 * in canMountScenes, which Init empties before the base class does its part.
 */
using System.Globalization;
using Orrin.Framework;
using Orrin.Framework.Tools;

namespace Orrin.Data.Tables;

/// <summary>A scene in which roles may ride.</summary>
public class MountShowTimeTpl : ITemplate<string>
{
    public string ID { get; set; } = "";
    [KeyOf(typeof(SceneClientData))] public string SceneID { get; set; } = "";
    public string RideShowTime { get; set; } = "";

    public string GetKey() => ID;
}

[Asset("MountShowTime")]
public class MountShowTimeData : TemplateDict<string, MountShowTimeTpl>
{
    [NotStored] public List<int> canMountScenes { get; } = [];

    public override void Init()
    {
        // Cleared first, since clearing after base.Init would drop scenes added during it, and not
        // clearing would repeat them on a second Init.
        canMountScenes.Clear();
        base.Init();
    }

    protected override void OnRowFinished(MountShowTimeTpl row)
    {
        if (int.TryParse(row.SceneID, CultureInfo.InvariantCulture, out int scene))
            canMountScenes.Add(scene);
        else
            LogSystem.LogWarningFormat("The row {0} of MountShowTime names no scene: {1}", row.ID, row.SceneID);
    }
}
