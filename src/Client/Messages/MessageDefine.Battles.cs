/*
 * Holds the data of battles, auctions, elections and bosses, mostly as plain fields that keep
 * whatever was last assigned. Two classes do more: AreaBattleBossInfo turns a remaining time into
 * a deadline and counts down by itself, and CampBattleApplyer replaces an empty guild name when it
 * is assigned. The camp and state fields use different types from class to class, so values can't
 * be carried over between the kinds of battle without a conversion.
 */
using System.Numerics;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;

namespace Orrin.Client.Messages;

// Data of battles and bosses.
public abstract partial class MessageDefine
{
    public class AreaBattleBossInfo
    {
        /// <summary>
        /// The moment of the respawn on the clock of Now, not a duration. Setting time to 30 when
        /// the clock shows 100 stores 130. Reading it at 112.4 gives 17.6, rounded up to 18, and
        /// from 130 on it gives 0. Rounding up keeps the result at 1 until the deadline is really
        /// reached. Because time can only be set while the object is created, a new respawn time
        /// needs a new object.
        /// </summary>
        private readonly double _respawnTime;
        public string bossId = "";
        public bool bRefresh;
        public EnumCamp camp;

        /// <summary>The seconds until the boss respawns.</summary>
        public int time { get => Math.Max(0, (int)Math.Ceiling(_respawnTime - Now)); init => _respawnTime = Now + value; }

        /// <summary>
        /// Both the setter and the getter of time must use this same clock, or the difference
        /// between them means nothing.
        /// </summary>
        private static double Now => World.Current.Clock.RealTime;
    }

    public class AreaBattleResult
    {
        public int defScore;
        public int atkScore;
    }

    /// <summary>An object on the map of a battle.</summary>
    public class AreaMapUnit
    {
        public string name = "";
        public Vector3 pos;
        public int job;
        public string icon = "";
        public bool bBoss;
    }

    /// <summary>The loot of a battle.</summary>
    public class BattleResResult
    {
        public MoneyRecordData.CapitalType capitalType;
        public int capitalNum;
        public string treasureId = "";
        public int treasureNum;
    }

    public class BorderAuctionInfo
    {
        public int index;
        public string auctionName = "";
        public int auctionPoint;
        public int profit;
        public int personNum;
    }

    public class BorderAuctionItem
    {
        public int index;
        /// <summary>
        /// Null until an item is assigned, so check it before use.
        /// </summary>
        public PackDataViewBaseItem? packItem;
        public int maxPrice;
    }

    public class BorderBattleInfo
    {
        public EnumCamp camp;
        public int moneyNum;
        public string treId = "";
        public int treNum;
    }

    /// <summary>A candidate in the election of a nation.</summary>
    public class CampBattleApplyer
    {
        public int rank;
        public string name = "";
        public int count;

        private string _guildName = "";

        /// <summary>If the candidate has no guild, this is a text that says so.</summary>
        public string GuildName
        {
            get => _guildName;
            // The replacement text is looked up at the moment of assignment and then stored. A
            // reader therefore can't tell a missing guild from a real name by testing for an empty
            // string, and a later change of the text table doesn't reach names that are already
            // set.
            set => _guildName = string.IsNullOrEmpty(value) ? TextManager.GetString("CampBattle_None") : value;
        }
    }

    public class CampBattleHistory
    {
        public string Date = "";
        public EnumCamp CampType;
        public CampBattleResult Result;
    }

    public class CampBattleInfo
    {
        public int curPlayerNum;
        public EnumCamp CampType;
        public EnumState State;
        public int Week;
        /// <summary>
        /// A plain number that doesn't run down by itself, unlike the time of AreaBattleBossInfo.
        /// Code that shows a running countdown has to do the counting.
        /// </summary>
        public int CountDown;
    }

    /// <summary>A flag or building on the map of a battle.</summary>
    public class CampBattleMapInfo
    {
        public int FlagIndex;
        /// <summary>
        /// This enumeration of the protocol is a different type from the EnumCamp of the next
        /// field, so the two can't be compared or assigned without a cast.
        /// </summary>
        public Data.Protocol.CampType OwnCampType;
        public EnumCamp CampType;
        public int Hp;
        public int curHp;
        public int totalHp;
        public EnumBattleFlagState State;
        public int Nation;
        public int type;
        public string buildingId = "";
        public int money;
        public string treId = "";
        public int treNum;
    }

    public class CampBattleRank
    {
        public int rank;
        public string name = "";
        public int nation;
        public EnumCamp camp;
        public string orgName = "";
        public string orgShortName = "";
        public int orgIcon;
        public int killNum;
        public int dieNum;
        public int helpNum;
        public int point;
        public int state;
    }

    public class CampChoose
    {
        public Data.Protocol.CampType campType;
        public bool bChoose;
        public float ratio;
    }

    public class CrossBattleHistory
    {
        public string Date = "";
        public EnumCamp CampType;
        public CampBattleResult Result;
    }

    public class CrossBattleInfo
    {
        public int curPlayerNum;
        public EnumCrossCamp CampType;
        public EnumCrossState State;
        public int Week;
        public int CountDown;
    }

    public class CrossBattleMapInfo
    {
        public int FlagIndex;
        /// <summary>
        /// A bare number here, while CrossBattleInfo holds its camp as an EnumCrossCamp.
        /// </summary>
        public int CampType;
        public int Hp;
        public EnumCrossBattleFlagState State;
    }

    public class CrossBattleRank
    {
        public string name = "";
        public int serverID;
        public int camp;
        public int kills;
        public int combo;
        public int score;
    }

    public class MeleeBossInfo
    {
        public string bossId = "";
        /// <summary>
        /// Health is a long here, but an int in CampBattleMapInfo. Copying it into an int could
        /// overflow.
        /// </summary>
        public long curHp;
        public long maxHp;
    }

    public class MeleeSelfInfo
    {
        public int guildRank;
        public int guildPoint;
        public int selfRank;
    }

    /// <summary>A world boss.</summary>
    public class BossInfo
    {
        /// <summary>
        /// Null until a template is assigned, so check it before reading the boss's details.
        /// </summary>
        public BossClient? tplBoss;
        public string killerName = "";
        public int state;
        /// <summary>
        /// Keeps the value that was assigned and doesn't count down.
        /// </summary>
        public int remainTime;
    }

    public class BossRankInfo
    {
        public int rank;
        public int nation;
        public string name = "";
        public long hitNum;
    }
}
