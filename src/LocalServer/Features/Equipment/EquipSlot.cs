using System.Linq;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.DataViewRecordNameDefine;

namespace Orrin.LocalServer.Features.Equipment;

/// <summary>
/// An equipment slot with the piece that the player wears there. Strengthening, soul and gems belong to the slot, and stay when the piece
/// changes.
/// </summary>
internal sealed class EquipSlot
{
    public const int GemSockets = 4;

    private const int LevelColumn = 1;
    private const int SoulColumn = 2;
    private const int SoulPointsColumn = 3;
    private const int FirstGemColumn = 4;

    private readonly Record _record;
    private readonly int _row;

    private EquipSlot(Player player, Record record, int row, Item piece, EquipItemInfo info)
    {
        (Player, Piece, Info, _record, _row) = (player, piece, info, record, row);
    }

    public Player Player { get; }

    public int Number => _record.Get<int>(_row, 0);

    public Item Piece { get; }

    /// <summary>The row of the piece's kind, which all qualities share.</summary>
    public EquipItemInfo Info { get; }

    public int Quality => Piece.Get("ColorLevel", 0);

    /// <summary>The strengthening level of the slot.</summary>
    public int Level
    {
        get => _record.Get<int>(_row, LevelColumn);
        set => _record.Set(_row, LevelColumn, value);
    }

    /// <summary>The id of the soul in the slot; "" for none.</summary>
    public string Soul
    {
        get => _record.Get<string>(_row, SoulColumn);
        set => _record.Set(_row, SoulColumn, value);
    }

    /// <summary>The points that the soul has gained since its last level.</summary>
    public int SoulPoints
    {
        get => _record.Get<int>(_row, SoulPointsColumn);
        set => _record.Set(_row, SoulPointsColumn, value);
    }

    /// <summary>The slots in which the player wears something.</summary>
    public static IEnumerable<EquipSlot> All(Player player)
    {
        Record record = player.Record(EquStrengthenRecordId);
        return Enumerable.Range(0, record.Count).Select(row => Of(player, record, row)).OfType<EquipSlot>();
    }

    /// <summary>The slot, or null when the player wears nothing there.</summary>
    public static EquipSlot? Find(Player player, int number)
    {
        Record record = player.Record(EquStrengthenRecordId);
        return record.Find(0, number) is >= 0 and var row ? Of(player, record, row) : null;
    }

    /// <summary>The gem in a socket from 1 to 4, or "".</summary>
    public string Gem(int socket) => _record.Get<string>(_row, FirstGemColumn + socket - 1);

    public void SetGem(int socket, string gem) => _record.Set(_row, FirstGemColumn + socket - 1, gem);

    private static EquipSlot? Of(Player player, Record record, int row)
        => player.Container(RoleEquipDataViewId)[record.Get<int>(row, 0)] is { } piece
            && player.World.Tables.Get<EquipClientData>().KindOf(Bag.IdOf(piece)) is { } info
            ? new EquipSlot(player, record, row, piece, info)
            : null;
}
