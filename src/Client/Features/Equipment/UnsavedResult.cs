namespace Orrin.Client.Features.Equipment;

/// <summary>
/// What a piece could become, if the player likes it. The answer names no slot, so the one that was asked for is kept. It ends when the piece has got
/// other attributes meanwhile.
/// </summary>
public sealed class UnsavedResult
{
    private string _piece = "";

    /// <summary>Tells that a result has come, or is settled.</summary>
    public Listeners<UnsavedResult> Changed { get; } = new();

    /// <summary>The slot that was asked for last.</summary>
    public int Slot { get; private set; }

    public List<RefineData> Properties { get; private set; } = [];

    /// <summary>Whether there is a result for the piece that is in a slot now.</summary>
    public bool IsFor(int slot) => Properties.Count > 0 && slot == Slot && PieceIn(slot) == _piece;

    internal void Ask(int slot) => (Slot, _piece, Properties) = (slot, PieceIn(slot), []);

    internal void Arrive(List<RefineData> properties)
    {
        Properties = properties;
        Changed.Raise(this);
    }

    /// <summary>The player has decided.</summary>
    public void Settle() => Arrive([]);

    private static string PieceIn(int slot)
        => RoleEquipmentInfo.GetEquipDataByIndex(slot) is { } piece ? $"{piece.uniqueId} {(piece.itemInfo as EquipItemInfo)?.AddPackageModify}" : "";
}
