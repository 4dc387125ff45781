using Orrin.Client.Records;

namespace Orrin.Client.Features.Books;

/// <summary>The highest level that the player can open in each mystical book.</summary>
public sealed class MysticalBookActiveRecordData()
    : RowRecordData<int, MysticalBookActiveRecordItem>(DataViewRecordNameDefine.MysticalBookActive, cols: 2, static row => row.GetInt32(0))
{
    private const int LevelCount = 5;
    private const int MaxBookId = 5;

    public int CanActiveMaxLevel(int id) => GetValue(id).level;

    /// <summary>2 if the book has reached the level, 1 if the player can open it, otherwise 0.</summary>
    public int IsCanActive(int id, int level)
        => ObjectManager.mRole?.Get<MysticalBooks>().mysticalBookRecordData.GetMysticalBookLevel(id) >= level ? 2
            : CanActiveMaxLevel(id) >= level ? 1
            : 0;

    public bool IsHaveActive(int id) => Enumerable.Range(1, LevelCount).Any(level => IsCanActive(id, level) == 1);

    public bool IsBookRedPoint() => Enumerable.Range(1, MaxBookId).Any(IsHaveActive);
}

public struct MysticalBookActiveRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public readonly int bookID => Values.Int(0);
    public readonly int level => Values.Int(1);
}
