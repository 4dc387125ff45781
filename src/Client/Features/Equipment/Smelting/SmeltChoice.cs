/*
 * Lets the player tick bag pieces and hands the selection back to the caller. Open takes a
 * snapshot of the bag and starts with the furnace's pieces ticked; Fill and Toggle then work on
 * that snapshot. The confirm button passes the chosen pieces to the callback, while closing the
 * list drops the changes.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Equipment;

/// <summary>The list in which the player selects equipment to smelt.</summary>
[Layout("ForgePanel/SelectEquipPanel")]
public sealed class SmeltChoice : SubPanelLogic
{
    private const string RowPool = "ForgePanelSelectItem";

    private List<PackDataViewBaseItem> _all = [];
    /// <summary>
    /// Holds ids, not rows, because the scroll list fills its rows by index as needed.
    /// </summary>
    private List<string> _chosen = [];
    private Action<List<PackDataViewBaseItem>>? _confirm;

    /// <param name="furnace">The pieces that are in the furnace now.</param>
    public void Open(List<PackDataViewBaseItem> furnace, Action<List<PackDataViewBaseItem>> confirm)
    {
        (_all, _chosen, _confirm) = (ForgePanel.AllEquipment, [.. furnace.Select(static piece => piece.uniqueId)], confirm);
        base.Open();
        Need("Panel/None").Active = _all.Count == 0;
        LoopScrollManager.Start<EquipSubObject>(Need<RecyclingList>("Panel/Scroll View"), _all.Count, RowPool, Fill);
    }

    public static void Release() => UIManager.DestroyPrefabPool(RowPool);

    protected override void OnInit()
    {
        UIManager.CreateUIPrefabPool<EquipSubObject>(RowPool, Need("Panel/SelectItem"));
        BindButton(Need<Button>("BG/ClosedBtn"), Hide);
        BindButton(Need<Button>("Button"), () =>
        {
            // Some may have left the bag while the list was open.
            _confirm?.Invoke([.. ForgePanel.AllEquipment.Where(piece => _chosen.Contains(piece.uniqueId))]);
            Hide();
        });
    }

    protected override void OnHide() => LoopScrollManager.Clear(Need<RecyclingList>("Panel/Scroll View"));

    private void Fill(EquipSubObject row, int index)
    {
        // The index stays valid because _all isn't replaced until the next Open, even if the bag
        // changes.
        PackDataViewBaseItem piece = _all[index];
        row.Show(piece, _chosen.Contains(piece.uniqueId), () => Toggle(row, piece));
    }

    private void Toggle(EquipSubObject row, PackDataViewBaseItem piece)
    {
        // Remove returns false if the piece wasn't chosen, so one click handler serves both
        // directions. The limit applies to adding; at the limit, the player can still remove
        // pieces.
        if (!_chosen.Remove(piece.uniqueId))
        {
            if (_chosen.Count >= ForgePanel.MaxCount)
            {
                ShowTipText("ForgePanel_Tip8");
                return;
            }
            _chosen.Add(piece.uniqueId);
        }
        row.Selected = _chosen.Contains(piece.uniqueId);
    }
}
