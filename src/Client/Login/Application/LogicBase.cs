namespace Orrin.Client.Login;

public enum EmLogicType
{
    EM_LOGIC_TYPE_LOGIN = 0,
    EM_LOGIC_TYPE_GAME = 1,
}

/// <summary>Hears each frame's length in milliseconds.</summary>
public interface IUpdater
{
    void Update(int nTick);
}

/// <summary>A module of the game that runs with its frames.</summary>
public abstract class LogicBase : IUpdater
{
    private Game? m_appGame;
    private bool m_isUpdating;

    public virtual bool Initilize(Game appGame)
    {
        m_appGame = appGame;
        return true;
    }

    public abstract EmLogicType GetLogicType();

    public virtual void Release() { }

    public virtual void Update(int nTick) { }

    public virtual void StartUpdate()
    {
        if (m_isUpdating)
            return;
        m_isUpdating = true;
        GetAppGame().AddUpdater(this);
    }

    public virtual void StopUpdate()
    {
        if (!m_isUpdating)
            return;
        m_isUpdating = false;
        GetAppGame().RemoveUpdater(this);
    }

    public Game GetAppGame() => m_appGame ?? throw new InvalidOperationException($"{GetType().Name} isn't initialised");

    public bool IsUpdating() => m_isUpdating;
}

/// <summary>A part of a module that looks after one concern of it.</summary>
public abstract class HandlerBase<T> where T : LogicBase
{
    private T? m_logic;

    protected T Logic => m_logic ?? throw new InvalidOperationException($"{GetType().Name} isn't initialised");

    public virtual bool Initilize(LogicBase? logic)
    {
        m_logic = (T?)logic;
        return m_logic != null;
    }

    public virtual bool Release()
    {
        m_logic = null;
        return true;
    }

    public Game GetAppGame() => Logic.GetAppGame();
}
