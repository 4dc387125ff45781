using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Presentation;

/// <summary>A character that a feature adds to the next cutscene, such as an opponent who isn't in the scene.</summary>
public sealed class CutsceneGuest : RoleFeature
{
    public RoleModel? beHeadModel { get; set; }
}
