namespace Orrin.Framework.Values;

/// <summary>Name hashes and comparisons of the object model.</summary>
public static class Tools
{
    public const float FLT_EPSILON = 1.1920928955078125e-07f;
    public const double DBL_EPSILON = 2.220446049250313e-16;

    /// <summary>A hash of a name in which letter case counts; 0 for no name.</summary>
    public static uint GetHashValueCase(string? name)
    {
        uint hash = 0;
        foreach (char unit in name ?? "")
            hash = unchecked(hash * 5 + unit);
        return hash;
    }

    public static ObjectID genObjectId(string? name)
    {
        uint hash = GetHashValueCase(name);
        return new ObjectID(hash, hash);
    }

    /// <summary>Whether two numbers are equal, or differ by less than an epsilon.</summary>
    public static bool FloatEqual(float a, float b) => a == b || (b - FLT_EPSILON < a && a < b + FLT_EPSILON);

    /// <inheritdoc cref="FloatEqual"/>
    public static bool DoubleEqual(double a, double b) => a == b || (b - DBL_EPSILON < a && a < b + DBL_EPSILON);
}
