using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Presentation;

/// <summary>A character that features add to cutscenes, such as an opponent who isn't in the scene.</summary>
public sealed class CutsceneGuest : RoleFeature
{
    public RoleModel? beHeadModel { get; set; }
}
