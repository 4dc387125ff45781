using Orrin.Framework.Objects;

namespace Orrin.Client.Objects;

// The record tables of an object. Only the player's role has use for its own.
public partial class CGameObject
{
    public virtual void OnTableNewRow(IGameObject obj, GameTable table, int nRow)
    {
    }

    public virtual void OnTableRemovRow(IGameObject obj, GameTable table, int nRow)
    {
    }

    public virtual void OnTableValueChanged(IGameObject obj, GameTable table, int nRow, int nCol)
    {
    }

    public virtual void OnTableClear(IGameObject obj, GameTable table)
    {
    }
}
