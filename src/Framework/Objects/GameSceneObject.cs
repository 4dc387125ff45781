/*
 * Stores where a scene object is, where it is heading and how it is linked to another identity, as
 * plain values without computing any movement. Position and destination can each be given as
 * coordinates or as an index, and the two forms are kept in separate fields. The setters check
 * nothing and return true in every case.
 */
namespace Orrin.Framework.Objects;

/// <inheritdoc cref="IGameSceneObject"/>
public class GameSceneObject : LGameObject, IGameSceneObject
{
    private float _fPosiX;
    private float _fPosiY;
    private float _fPosiZ;
    private float _fOrient;
    private float _fDestX;
    private float _fDestY;
    private float _fDestZ;
    private float _fDestOrient;
    private float _fMoveSpeed;
    private float _fRotateSpeed;
    private float _fJumpSpeed;
    private float _fGravity;
    /// <summary>
    /// The two indices are written only by the overloads that take an index, and no coordinates are
    /// derived from them here.
    /// </summary>
    private int _nPosiIndex;
    private int _nDestIndex;
    private int _nMode;
    private string _strLinkIdent = "";
    private float _fLinkX;
    private float _fLinkY;
    private float _fLinkZ;
    private float _fLinkOrient;

    public float GetPosiX() => _fPosiX;
    public float GetPosiY() => _fPosiY;
    public float GetPosiZ() => _fPosiZ;
    public float GetOrient() => _fOrient;
    public float GetDestX() => _fDestX;
    public float GetDestY() => _fDestY;
    public float GetDestZZ() => _fDestZ;
    public float GetDestOrient() => _fDestOrient;
    public float GetMoveSpeed() => _fMoveSpeed;
    public float GetRotateSpeed() => _fRotateSpeed;
    public float GetJumpSpeed() => _fJumpSpeed;
    public float GetGravity() => _fGravity;
    public int GetPosiIndex() => _nPosiIndex;
    public int GetDestIndex() => _nDestIndex;
    public void SetMode(int mode) => _nMode = mode;
    public int GetMode() => _nMode;

    public bool SetLocation(float x, float y, float z, float orient)
    {
        (_fPosiX, _fPosiY, _fPosiZ, _fOrient) = (x, y, z, orient);
        return true;
    }

    /// <summary>
    /// Replaces the index and the orientation, but leaves X, Y and Z at their last values, so a
    /// reader must know which form was set last.
    /// </summary>
    public bool SetLocation(int index, float orient)
    {
        (_nPosiIndex, _fOrient) = (index, orient);
        return true;
    }

    public bool SetDestination(float x, float y, float z, float orient, float moveSpeed, float rotateSpeed, float jumpSpeed, float gravity)
    {
        (_fDestX, _fDestY, _fDestZ, _fDestOrient) = (x, y, z, orient);
        (_fMoveSpeed, _fRotateSpeed, _fJumpSpeed, _fGravity) = (moveSpeed, rotateSpeed, jumpSpeed, gravity);
        return true;
    }

    /// <summary>
    /// Shares orientation and move speed with the overload above and keeps the rest. After a
    /// destination with X 10 and gravity 9, a call with index 5 still leaves GetDestX at 10 and
    /// GetGravity at 9.
    /// </summary>
    public bool SetDestination(int index, float orient, float moveSpeed)
    {
        (_nDestIndex, _fDestOrient, _fMoveSpeed) = (index, orient, moveSpeed);
        return true;
    }

    public void SetLinkIdent(string ident) => _strLinkIdent = ident;
    public string GetLinkIdent() => _strLinkIdent;
    public float GetLinkX() => _fLinkX;
    public float GetLinkY() => _fLinkY;
    public float GetLinkZ() => _fLinkZ;
    public float GetLinkOrient() => _fLinkOrient;

    /// <summary>
    /// Independent of SetLinkIdent: changing the linked identity keeps the old offsets, and the
    /// reverse.
    /// </summary>
    public bool SetLinkPos(float x, float y, float z, float orient)
    {
        (_fLinkX, _fLinkY, _fLinkZ, _fLinkOrient) = (x, y, z, orient);
        return true;
    }
}
