using Orrin.Framework.Tools;

namespace Orrin.Framework.Values;

/// <summary>
/// One typed value: an argument, a property or a table cell. Take it with <see cref="Create{T}"/> and return it with <see cref="Release"/>.
/// Using it as another type throws, but a wide text is also a text.
/// </summary>
public abstract class Value(VarType type) : IReleaseAble
{
    public VarType ValueType => type;

    public bool IsNull => type == VarType.VT_NONE;

    /// <summary>Takes a value of the type from its pool, with a default payload.</summary>
    public static T Create<T>() where T : Value, new() => PoolMgr<T>.Instance().Create();

    /// <summary>Returns a value to its pool without resetting it. Callers should use <see cref="Release"/>.</summary>
    public static void Destory<T>(T value) where T : Value, new() => PoolMgr<T>.Instance().Destory(value);

    /// <summary>A value of the same type from its pool, with its own copy of the payload.</summary>
    public abstract Value Clone();

    /// <summary>Resets the payload and returns the value to its pool. It must not be used afterwards.</summary>
    public abstract void Release();

    public virtual bool GetBool() => throw CannotGet();
    public virtual int GetInt32() => throw CannotGet();
    public virtual long GetInt64() => throw CannotGet();
    public virtual float GetFloat() => throw CannotGet();
    public virtual double GetDouble() => throw CannotGet();
    public virtual string GetString() => throw CannotGet();
    public virtual string GetWideStr() => throw CannotGet();
    public virtual ObjectID GetObject() => throw CannotGet();

    /// <summary>The stored array itself, or null when there is none.</summary>
    public virtual byte[]? GetUserData() => throw CannotGet();

    /// <summary>The payload as text for display.</summary>
    public virtual string GetAndToString() => throw new InvalidOperationException($"this type couldn't switch to string:{type}");

    public virtual void SetBool(bool value) => throw CannotSet();
    public virtual void SetInt32(int value) => throw CannotSet();
    public virtual void SetInt64(long value) => throw CannotSet();
    public virtual void SetFloat(float value) => throw CannotSet();
    public virtual void SetDouble(double value) => throw CannotSet();
    public virtual void SetString(string value) => throw CannotSet();
    public virtual void SetWideStr(string value) => throw CannotSet();
    public virtual void SetObject(ObjectID value) => throw CannotSet();
    public virtual void SetUserData(byte[]? value) => throw CannotSet();
    public virtual void SetUserData(byte[]? value, int offset, int count) => throw CannotSet();

    private InvalidOperationException CannotGet() => new($"type not match, couldn't get value, type is:{type}");

    private InvalidOperationException CannotSet() => new($"type not match, couldn't set value, type is:{type}");
}
