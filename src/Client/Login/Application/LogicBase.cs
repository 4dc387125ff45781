/*
 * Provides the base of the modules that Game keeps by their type, and of the handlers into which a
 * module is split. Initilize has to come first, since it stores the game or module that the other
 * calls reach through GetAppGame and Logic. A module gets frames only between StartUpdate and
 * StopUpdate.
 */
namespace Orrin.Client.Login;

public enum EmLogicType
{
    EM_LOGIC_TYPE_LOGIN = 0,
    EM_LOGIC_TYPE_GAME = 1,
}

/// <summary>Is updated in each frame, with the frame's duration in milliseconds.</summary>
public interface IUpdater
{
    void Update(int nTick);
}

/// <summary>A module of the game that can run with its frames.</summary>
public abstract class LogicBase : IUpdater
{
    private Game? _appGame;
    private bool _isUpdating;

    public virtual bool Initilize(Game appGame)
    {
        _appGame = appGame;
        return true;
    }

    public abstract EmLogicType GetLogicType();

    public virtual void Release() { }

    public virtual void Update(int nTick) { }

    public virtual void StartUpdate()
    {
        // AddUpdater doesn't check for duplicates, so a second entry would run Update twice per
        // frame.
        if (_isUpdating)
            return;
        _isUpdating = true;
        GetAppGame().AddUpdater(this);
    }

    public virtual void StopUpdate()
    {
        if (!_isUpdating)
            return;
        _isUpdating = false;
        // Takes effect at the start of the next Step, so an Update still due in the current frame
        // runs. A restart before then is fine: of the two entries, one is removed.
        GetAppGame().RemoveUpdater(this);
    }

    public Game GetAppGame() => _appGame ?? throw new InvalidOperationException($"{GetType().Name} isn't initialised");

    public bool IsUpdating() => _isUpdating;
}

/// <summary>A part of a module with a single responsibility.</summary>
public abstract class HandlerBase<T> where T : LogicBase
{
    private T? _logic;

    protected T Logic => _logic ?? throw new InvalidOperationException($"{GetType().Name} isn't initialised");

    public virtual bool Initilize(LogicBase? logic)
    {
        // Null gives false, but a module of another type throws an InvalidCastException.
        _logic = (T?)logic;
        return _logic != null;
    }

    public virtual bool Release()
    {
        _logic = null;
        return true;
    }

    public Game GetAppGame() => Logic.GetAppGame();
}
