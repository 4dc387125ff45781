using System.Linq;
using Orrin.Client.Units;

namespace Orrin.Client.Scene;

public partial class GameScene
{
    /// <summary>The people whom the scene has placed offer their buttons anew.</summary>
    public void ResetStaticInitsCheckPos()
    {
        if (!loadSceneComplate)
            return;
        foreach (var person in specStaticUnits.OfType<PlacedNpc>().Where(person => person.visible))
            person.CheckAddToPosManager();
    }
}
