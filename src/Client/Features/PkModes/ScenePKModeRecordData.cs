/*
 * Gives record rows typed names: column 0 is the scene and also the key, column 1 the number of
 * the mode.
 */
using Orrin.Client.Records;

namespace Orrin.Client.Features.PkModes;

/// <summary>The player's fight modes, by scene.</summary>
public sealed class ScenePKModeRecordData()
    : RowRecordData<int, ScenePkMode>(DataViewRecordNameDefine.ScenePkMode, cols: 2, static row => row.GetInt32(0));

public struct ScenePkMode : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int sceneId => Values.Int(0);
    public readonly int pkMode => Values.Int(1);
}
