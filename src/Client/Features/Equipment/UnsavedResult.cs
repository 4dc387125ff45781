using Orrin.Client.Features.Character;
using Orrin.Engine.Platform;

namespace Orrin.Client.Features.Equipment;

/// <summary>
/// A result of refining or recasting that the player can save or discard. The server's answer doesn't name a slot, so the requested one is
/// kept. The result is void once the piece has other attributes. It has been paid for, so it is stored on this machine until the player
/// decides or starts again.
/// </summary>
public sealed class UnsavedResult
{
    private readonly string _kind;
    private string _pieceState = "";
    private string _storedAs;

    internal UnsavedResult(string kind)
    {
        _kind = kind;
        _storedAs = Setting;
        if (Preferences.GetText(_storedAs).Split('|') is [var slot, var piece, var properties])
            (Slot, _pieceState, Properties) = (TemplateUtilTools.IntParse(slot), piece, UtilsProp.GetEquipExtraPropClient(properties));
    }

    /// <summary>Raised when a result has arrived, or has been saved or discarded.</summary>
    public Listeners<UnsavedResult> Changed { get; } = new();

    /// <summary>The slot of the last request.</summary>
    public int Slot { get; private set; }

    public List<RefineData> Properties { get; private set; } = [];

    private string Setting => $"Key{_kind}{ObjectManager.mRole?.Name}";

    /// <summary>Whether there is a result for the piece that is now in a slot.</summary>
    public bool IsFor(int slot) => Properties.Count > 0 && slot == Slot && StateOfPiece(slot) == _pieceState;

    internal void StartRequest(int slot)
    {
        (Slot, _pieceState, Properties) = (slot, StateOfPiece(slot), []);
        Store();
    }

    internal void SetResult(List<RefineData> properties)
    {
        Properties = properties;
        Store();
        Changed.Raise(this);
    }

    /// <summary>Stores the result again if the role has a new name.</summary>
    internal void FollowName()
    {
        if (_storedAs == Setting || Properties.Count == 0)
            return;
        Preferences.Delete(_storedAs);
        Store();
    }

    /// <summary>Removes the result after the player has saved or discarded it.</summary>
    public void Clear() => SetResult([]);

    private void Store()
    {
        _storedAs = Setting;
        string properties = string.Join(',', Properties.Select(static property => $"{property.refineClient.ID}:{property.curNum}"));
        if (properties.Length > 0)
            Preferences.Set(Setting, $"{Slot}|{_pieceState}|{properties}");
        else
            Preferences.Delete(Setting);
    }

    private static string StateOfPiece(int slot)
        => RoleEquipmentInfo.GetEquipDataByIndex(slot) is { } piece
            ? $"{piece.uniqueId} {(piece.itemInfo as EquipItemInfo)?.AddPackageModify}"
            : "";
}
