namespace Orrin.Framework.Tools;

public delegate void UserDelegateFun(UserDelegateTriggle triggle, object?[] args);

public delegate void UserDelegateLinkerFun(UserDelegateTriggleLinker linker, object?[] args);

/// <summary>A pooled callback for one call, with a context of its own.</summary>
public class UserDelegateTriggle
{
    private static readonly Queue<UserDelegateTriggle> mTrigglePools = new();

    private object?[] mContextArgs = [];
    private UserDelegateFun? mactionud;
    private UserDelegateTriggleLinker? mTriggleLinker;

    public static UserDelegateTriggle GetTriggle(UserDelegateFun? function, params object?[] context)
    {
        UserDelegateTriggle triggle = mTrigglePools.TryDequeue(out UserDelegateTriggle? free) ? free : new UserDelegateTriggle();
        triggle.SetDelegateFun(function);
        triggle.SetContext(context);
        return triggle;
    }

    /// <summary>Calls the function, and takes the trigger back unless a linker holds it.</summary>
    public static void Triggle(UserDelegateTriggle? triggle, params object?[] args)
    {
        if (triggle != null && triggle.Triggle(args))
            Free(triggle);
    }

    /// <summary>Takes back the triggers among the objects.</summary>
    public static void CollectTriggle(object?[] triggles)
    {
        foreach (object? obj in triggles)
        {
            if (obj is UserDelegateTriggle triggle)
                Free(triggle);
        }
    }

    /// <summary>Calls the function; true when the trigger is done with, false when a linker holds it.</summary>
    public bool Triggle(object?[] args)
    {
        if (mactionud == null)
            return true;

        // The call may fill the linker's last place, which takes the trigger back.
        bool wasFree = mTriggleLinker == null;
        try
        {
            mactionud(this, args);
        }
        catch (Exception exception)
        {
            LogSystem.LogError(exception);
        }
        return wasFree && mTriggleLinker == null;
    }

    public void Clear()
    {
        mactionud = null;
        mTriggleLinker = null;
    }

    public void SetDelegateFun(UserDelegateFun? function) => mactionud = function;

    public object?[] GetContexts() => mContextArgs;

    public void SetContext(params object?[] context) => mContextArgs = context;

    public void SetTriggleLinker(UserDelegateTriggleLinker? linker) => mTriggleLinker = linker;

    public UserDelegateTriggleLinker? GetTriggleLinker() => mTriggleLinker;

    private static void Free(UserDelegateTriggle triggle)
    {
        triggle.Clear();
        mTrigglePools.Enqueue(triggle);
    }
}

/// <summary>Calls a function once all its arguments are there, and then takes the linked triggers back.</summary>
public class UserDelegateTriggleLinker
{
    private object?[] mTriggles = [];
    private object?[] mUserArgs = [];
    private UserDelegateLinkerFun? mLinkerFun;

    /// <summary>Makes the linker of some triggers.</summary>
    public static UserDelegateTriggleLinker SetTriggleLinker(object?[] triggles)
    {
        var linker = new UserDelegateTriggleLinker { mTriggles = triggles };
        foreach (object? obj in triggles)
            (obj as UserDelegateTriggle)?.SetTriggleLinker(linker);
        return linker;
    }

    public void SetLinker(int count, UserDelegateLinkerFun? function)
    {
        mUserArgs = new object?[count];
        mLinkerFun = function;
    }

    public void SetLinkerArgs(int index, object? value)
    {
        if ((uint)index < (uint)mUserArgs.Length)
            mUserArgs[index] = value;
        if (!CheckArgsFull())
            return;

        try
        {
            mLinkerFun?.Invoke(this, mUserArgs);
        }
        catch (Exception exception)
        {
            LogSystem.LogError(exception);
        }
        UserDelegateTriggle.CollectTriggle(mTriggles);
    }

    public bool CheckArgsFull() => Array.TrueForAll(mUserArgs, arg => arg != null);
}
