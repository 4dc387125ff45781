/*
 * Turns the behaviour names of states into types that LayerPlayer can instantiate.
 */
namespace Orrin.Engine.Animation;

internal static class StateBehaviourTypes
{
    private static readonly NamedTypes s_types = new(typeof(StateBehaviour));

    public static Type? Find(string className) => s_types.Find(className);
}
