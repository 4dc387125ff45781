namespace Orrin.Data.Tables;

/// <summary>A row that is found by a key of the type <typeparamref name="K"/>.</summary>
public interface ITemplate<K> : ITemplate
{
    K GetKey();
}

public interface ITemplate
{
    /// <summary>
    /// Fills the derived columns from the written ones. Runs when the row is read from its source file, not when the game loads the stored
    /// table.
    /// </summary>
    void Init() { }
}
