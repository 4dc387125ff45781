using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Objects;

/// <summary>Handles movements that the server reports.</summary>
public partial class CGameObject
{
    /// <summary>The mode in which an object is pushed: it slides to the destination without walking.</summary>
    protected const int PushMode = 257;

    private const float DestinationTolerance = 0.1f;

    /// <summary>Called when the server has set a new destination.</summary>
    public virtual void OnMoving()
    {
        if (Dead || mDataObject is not { } data)
            return;
        var destination = DestinationOf(data);
        if (MathUtils.Distance2DLessEqual(destination, mDestPos, DestinationTolerance))
        {
            TurnTo(data.GetDestOrient());
            return;
        }

        mDestPos = destination;
        float speed = SpeedOf(data);
        if (data.GetMode() == PushMode)
            mDynamicUnit?.MoveToPos(destination, speed);
        else
            mDynamicUnit?.Move(destination, speed, bPlayMove: true, bRot: true);
    }

    /// <summary>Called when the server has moved the object to a position at once.</summary>
    public virtual void OnLocation()
    {
        if (mDataObject is not { } data || mDynamicUnit is not { } unit)
        {
            LogSystem.LogWarning(
                Name.Length > 0 ? Name : "CGameObject ", "Recive OnLocation, but ",
                mDataObject == null ? "mDataObject" : "mDynamicUnit", " is NUll!");
            return;
        }
        orient = data.GetOrient();
        mDestPos = PositionOf(data);
        unit.Stop();
        unit.OnLocation(mDestPos, orient);
        foreach (var child in linkChilds)
            child.PlaceAt(mDestPos);
    }

    public virtual void on_location_grid() { }

    public virtual void on_moving_grid() { }

    public virtual void StopMove() { }

    /// <summary>Lets the body leap and swim, if this kind of object can.</summary>
    public virtual void InitYMoveControl() { }

    /// <summary>The centre of a cell in the server's grid; the origin if there is no such cell.</summary>
    public static Vector3 GetGridCenter(int iGridIndex)
    {
        int width = GameSceneManager.iGWC;
        if (iGridIndex < 0 || iGridIndex >= width * GameSceneManager.iGHC)
            return Vector3.Zero;
        float size = GameSceneManager.fGridSize;
        var centre = GameSceneManager.GSP + new Vector3(iGridIndex % width + 0.5f, 0, iGridIndex / width + 0.5f) * size;
        return centre with { Y = Scene.GameScene.mainScene?.SampleHeight(centre with { Y = 0 }, interpolation: true) ?? 0 };
    }

    private static Vector3 PositionOf(IGameSceneObject data) => new(data.GetPosiX(), data.GetPosiY(), data.GetPosiZ());

    private static Vector3 DestinationOf(IGameSceneObject data) => new(data.GetDestX(), data.GetDestY(), data.GetDestZZ());

    private float SpeedOf(IGameSceneObject data) => data.GetMoveSpeed() is > 0 and var given ? given : mfMoveSpeed;

    private void TurnTo(float direction)
    {
        if (!CanMove)
            return;
        orient = direction;
        mDynamicUnit?.RotaionY(direction, immediately: true);
    }
}
