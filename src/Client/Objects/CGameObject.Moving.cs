namespace Orrin.Client.Objects;

/// <summary>How it follows the server's moves.</summary>
public partial class CGameObject
{
    /// <summary>The server has given it a new destination.</summary>
    public virtual void OnMoving() => Unbuilt.Here();

    /// <summary>The server has put it somewhere.</summary>
    public virtual void OnLocation() => Unbuilt.Here();

    public virtual void on_location_grid() { }

    public virtual void on_moving_grid() { }

    public virtual void StopMove() { }

    /// <summary>Gives its new body leaps and lets it swim, if its kind can.</summary>
    public virtual void InitYMoveControl() { }
}
