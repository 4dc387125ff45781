namespace Orrin.Framework.Objects;

/// <inheritdoc cref="IGameSceneObject"/>
public class GameSceneObject : LGameObject, IGameSceneObject
{
    private float m_fPosiX;
    private float m_fPosiY;
    private float m_fPosiZ;
    private float m_fOrient;
    private float m_fDestX;
    private float m_fDestY;
    private float m_fDestZ;
    private float m_fDestOrient;
    private float m_fMoveSpeed;
    private float m_fRotateSpeed;
    private float m_fJumpSpeed;
    private float m_fGravity;
    private int m_nPosiIndex;
    private int m_nDestIndex;
    private int m_nMode;
    private string m_strLinkIdent = "";
    private float m_fLinkX;
    private float m_fLinkY;
    private float m_fLinkZ;
    private float m_fLinkOrient;

    public float GetPosiX() => m_fPosiX;
    public float GetPosiY() => m_fPosiY;
    public float GetPosiZ() => m_fPosiZ;
    public float GetOrient() => m_fOrient;
    public float GetDestX() => m_fDestX;
    public float GetDestY() => m_fDestY;
    public float GetDestZZ() => m_fDestZ;
    public float GetDestOrient() => m_fDestOrient;
    public float GetMoveSpeed() => m_fMoveSpeed;
    public float GetRotateSpeed() => m_fRotateSpeed;
    public float GetJumpSpeed() => m_fJumpSpeed;
    public float GetGravity() => m_fGravity;
    public int GetPosiIndex() => m_nPosiIndex;
    public int GetDestIndex() => m_nDestIndex;
    public void SetMode(int mode) => m_nMode = mode;
    public int GetMode() => m_nMode;

    public bool SetLocation(float x, float y, float z, float orient)
    {
        (m_fPosiX, m_fPosiY, m_fPosiZ, m_fOrient) = (x, y, z, orient);
        return true;
    }

    public bool SetLocation(int index, float orient)
    {
        (m_nPosiIndex, m_fOrient) = (index, orient);
        return true;
    }

    public bool SetDestination(float x, float y, float z, float orient, float moveSpeed, float rotateSpeed, float jumpSpeed, float gravity)
    {
        (m_fDestX, m_fDestY, m_fDestZ, m_fDestOrient) = (x, y, z, orient);
        (m_fMoveSpeed, m_fRotateSpeed, m_fJumpSpeed, m_fGravity) = (moveSpeed, rotateSpeed, jumpSpeed, gravity);
        return true;
    }

    public bool SetDestination(int index, float orient, float moveSpeed)
    {
        (m_nDestIndex, m_fDestOrient, m_fMoveSpeed) = (index, orient, moveSpeed);
        return true;
    }

    public void SetLinkIdent(string ident) => m_strLinkIdent = ident;
    public string GetLinkIdent() => m_strLinkIdent;
    public float GetLinkX() => m_fLinkX;
    public float GetLinkY() => m_fLinkY;
    public float GetLinkZ() => m_fLinkZ;
    public float GetLinkOrient() => m_fLinkOrient;

    public bool SetLinkPos(float x, float y, float z, float orient)
    {
        (m_fLinkX, m_fLinkY, m_fLinkZ, m_fLinkOrient) = (x, y, z, orient);
        return true;
    }
}
