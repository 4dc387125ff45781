using Orrin.Client.Features.Character;
using Orrin.Engine.Platform;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// What a piece could become, if the player likes it. The answer names no slot, so the one that was asked for is kept. It ends when the
/// piece has got other attributes meanwhile. He has paid for it, so this machine remembers it for the role until he decides.
/// </summary>
public sealed class UnsavedResult
{
    private readonly string _kind;
    private string _piece = "";

    internal UnsavedResult(string kind)
    {
        _kind = kind;
        if (Preferences.GetText(Setting).Split('|') is [var slot, var piece, var properties])
            (Slot, _piece, Properties) = (TemplateUtilTools.IntParse(slot), piece, UtilsProp.GetEquipExtraPropClient(properties));
    }

    /// <summary>Tells that a result has come, or is settled.</summary>
    public Listeners<UnsavedResult> Changed { get; } = new();

    /// <summary>The slot that was asked for last.</summary>
    public int Slot { get; private set; }

    public List<RefineData> Properties { get; private set; } = [];

    private string Setting => $"Key{_kind}{ObjectManager.mRole?.Name}";

    /// <summary>Whether there is a result for the piece that is in a slot now.</summary>
    public bool IsFor(int slot) => Properties.Count > 0 && slot == Slot && PieceIn(slot) == _piece;

    internal void Ask(int slot)
    {
        (Slot, _piece, Properties) = (slot, PieceIn(slot), []);
        Remember();
    }

    internal void Arrive(List<RefineData> properties)
    {
        Properties = properties;
        Remember();
        Changed.Raise(this);
    }

    /// <summary>The player has decided.</summary>
    public void Settle() => Arrive([]);

    private void Remember()
    {
        string properties = string.Join(',', Properties.Select(static property => $"{property.refineClient.ID}:{property.curNum}"));
        if (properties.Length > 0)
            Preferences.Set(Setting, $"{Slot}|{_piece}|{properties}");
        else
            Preferences.Delete(Setting);
    }

    private static string PieceIn(int slot)
        => RoleEquipmentInfo.GetEquipDataByIndex(slot) is { } piece
            ? $"{piece.uniqueId} {(piece.itemInfo as EquipItemInfo)?.AddPackageModify}"
            : "";
}
