using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;
namespace Orrin.LocalServer.Features.GuildWars;
internal sealed class CityWars { public static int CityOf(GameWorld world, Guild guild) => 0; }
