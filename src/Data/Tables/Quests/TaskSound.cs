/*
 * Pairs a number with the key of a sound in SoundsData, and serves as its own key.
 */
namespace Orrin.Data.Tables;

/// <summary>The music during a main quest.</summary>
public class TaskSoundTpl : ITemplate<int>
{
    public int ID { get; set; }
    [KeyOf(typeof(SoundsData))] public string SoundID { get; set; } = "";

    public int GetKey() => ID;
}

[Asset("TaskSound")]
public class TaskSoundData : TemplateDict<int, TaskSoundTpl>;
