/*
 * Ties a named value of an image effect to its entry in a VarParamData. The factory methods wrap
 * the effect's getter and setter in two delegates that use the same name as key. PEBase runs Load
 * to bring the scene's values into the effect and Save for the opposite direction.
 */
using System.Numerics;

namespace Orrin.Client.Presentation;

/// <summary>A value of an image effect that scenes set, with its getter and setter.</summary>
public sealed class PEParameter
{
    private readonly Action<VarParamData> _load;
    private readonly Action<VarParamData> _save;

    /// <summary>
    /// Private, so that the factories alone pair a kind with the accessors that fit it.
    /// </summary>
    private PEParameter(string name, int kind, Action<VarParamData> load, Action<VarParamData> save) =>
        (Name, Kind, _load, _save) = (name, kind, load, save);

    public string Name { get; }

    /// <summary>0 int, 1 float, 2 colour, 3 vector.</summary>
    public int Kind { get; }

    /// <summary>
    /// Stored as an int, hence kind 0 as for Int. Only 1 reads as true; 0 and 2 both give false.
    /// </summary>
    public static PEParameter Bool(string name, Func<bool> get, Action<bool> set) =>
        new(name, 0, data => set(data.GetInt(name) == 1), data => data.SetInt(name, get() ? 1 : 0));

    public static PEParameter Int(string name, Func<int> get, Action<int> set) =>
        new(name, 0, data => set(data.GetInt(name)), data => data.SetInt(name, get()));

    public static PEParameter Float(string name, Func<float> get, Action<float> set) =>
        new(name, 1, data => set(data.GetFloat(name)), data => data.SetFloat(name, get()));

    public static PEParameter Color(string name, Func<Color> get, Action<Color> set) =>
        new(name, 2, data => set(data.GetColor(name)), data => data.SetColor(name, get()));

    public static PEParameter Vector(string name, Func<Vector4> get, Action<Vector4> set) =>
        new(name, 3, data => set(data.GetVector(name)), data => data.SetVector(name, get()));

    public void Load(VarParamData data) => _load(data);

    public void Save(VarParamData data) => _save(data);
}
