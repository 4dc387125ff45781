namespace Orrin.Framework.Tools;

public delegate void UserDelegateFun(UserDelegateTriggle triggle, object?[] args);

public delegate void UserDelegateLinkerFun(UserDelegateTriggleLinker linker, object?[] args);

/// <summary>A pooled callback for one call, with a context of its own.</summary>
public class UserDelegateTriggle
{
    private static readonly Queue<UserDelegateTriggle> s_trigglePools = new();

    private object?[] _contextArgs = [];
    private UserDelegateFun? _function;
    private UserDelegateTriggleLinker? _triggleLinker;

    public static UserDelegateTriggle GetTriggle(UserDelegateFun? function, params object?[] context)
    {
        UserDelegateTriggle triggle = s_trigglePools.TryDequeue(out UserDelegateTriggle? free) ? free : new UserDelegateTriggle();
        triggle.SetDelegateFun(function);
        triggle.SetContext(context);
        return triggle;
    }

    /// <summary>Calls the function, and returns the trigger to the pool unless a linker holds it.</summary>
    public static void Triggle(UserDelegateTriggle? triggle, params object?[] args)
    {
        if (triggle != null && triggle.Triggle(args))
            Free(triggle);
    }

    /// <summary>Returns the triggers among the objects to the pool.</summary>
    public static void CollectTriggle(object?[] triggles)
    {
        foreach (object? obj in triggles)
        {
            if (obj is UserDelegateTriggle triggle)
                Free(triggle);
        }
    }

    /// <summary>Calls the function. False if a linker returns the trigger to the pool.</summary>
    public bool Triggle(object?[] args)
    {
        if (_function == null)
            return _triggleLinker == null;

        // The call may set the linker's last missing argument. Then the linker has already returned the trigger to the pool.
        bool wasFree = _triggleLinker == null;
        try
        {
            _function(this, args);
        }
        catch (Exception exception)
        {
            LogSystem.LogError(exception);
        }
        return wasFree && _triggleLinker == null;
    }

    public void Clear()
    {
        _function = null;
        _triggleLinker = null;
    }

    public void SetDelegateFun(UserDelegateFun? function) => _function = function;

    public object?[] GetContexts() => _contextArgs;

    public void SetContext(params object?[] context) => _contextArgs = context;

    public void SetTriggleLinker(UserDelegateTriggleLinker? linker) => _triggleLinker = linker;

    public UserDelegateTriggleLinker? GetTriggleLinker() => _triggleLinker;

    private static void Free(UserDelegateTriggle triggle)
    {
        triggle.Clear();
        s_trigglePools.Enqueue(triggle);
    }
}

/// <summary>Calls a function as soon as none of its arguments is null, and then returns the linked triggers to the pool.</summary>
public class UserDelegateTriggleLinker
{
    private object?[] _triggles = [];
    private object?[] _userArgs = [];
    private UserDelegateLinkerFun? _linkerFun;

    /// <summary>Creates a linker for some triggers.</summary>
    public static UserDelegateTriggleLinker SetTriggleLinker(object?[] triggles)
    {
        var linker = new UserDelegateTriggleLinker { _triggles = triggles };
        foreach (object? obj in triggles)
            (obj as UserDelegateTriggle)?.SetTriggleLinker(linker);
        return linker;
    }

    public void SetLinker(int count, UserDelegateLinkerFun? function)
    {
        _userArgs = new object?[count];
        _linkerFun = function;
    }

    public void SetLinkerArgs(int index, object? value)
    {
        if ((uint)index < (uint)_userArgs.Length)
            _userArgs[index] = value;
        if (!CheckArgsFull())
            return;

        try
        {
            _linkerFun?.Invoke(this, _userArgs);
        }
        catch (Exception exception)
        {
            LogSystem.LogError(exception);
        }
        UserDelegateTriggle.CollectTriggle(_triggles);
    }

    public bool CheckArgsFull() => Array.TrueForAll(_userArgs, arg => arg != null);
}
