using Orrin.Client.Role;
using Orrin.Client.Units;

namespace Orrin.Client.Presentation;

/// <summary>Whoever a feature wants to see in its next film, such as an opponent who isn't in the scene.</summary>
public sealed class FilmGuest : RoleFeature
{
    public RoleModel? beHeadModel { get; set; }
}
