/*
 * Numbers the guild's activities from 0 to 10, with -1 for NULL.
 */
namespace Orrin.Data.Tables;

public enum GuildActivityMode
{
    NULL = -1,
    Task = 0,
    Break = 1,
    Boss = 2,
    Dinner = 3,
    Teach = 4,
    Plunder = 5,
    Kidnapper = 6,
    GVG = 7,
    Occupy = 8,
    Hunt = 9,
    GuildBoss = 10,
}
