/*
 * Holds activity data in plain objects with public fields and no logic of their own. The data
 * forms two trees: a WelfareActivity owns its ActivitySubItems, and an OpActivityInfo owns
 * children that in turn own their OpActivityTargets. Texts and collections start empty instead of
 * null, so a reader can loop over an object that was only partly filled.
 */
namespace Orrin.Client.Messages;

// Data of activities.
public abstract partial class MessageDefine
{
    /// <summary>A step of a welfare activity.</summary>
    public class ActivitySubItem
    {
        public int level;
        public string introduce = "";
        public int count;
        public int picked;
        public bool bPicked;
        public string awards = "";
        public bool bCanPick;
    }

    public class WelfareActivity
    {
        public string name = "";
        public string introduce = "";
        public long onTime;
        public long offTime;
        public List<ActivitySubItem> ActivitySubItems = [];
    }

    /// <summary>An activity that the server describes itself.</summary>
    public class OpActivityInfo
    {
        public int id;
        public string actName = "";
        public string actDesc = "";
        public EmActivityExType type;
        public string icon = "";
        public int version;
        public DateTime openTime;
        public DateTime closeTime;
        /// <summary>
        /// Stored separately from closeTime. Nothing here derives one from the other, so code that
        /// changes the closing time must set both.
        /// </summary>
        public long closeTimeSec;
        /// <summary>
        /// Looked up by a number, so adding a second child under the same key with Add throws.
        /// </summary>
        public Dictionary<int, OpActivityChildInfo> childActivity = [];
    }

    public class OpActivityChildInfo
    {
        public int id;
        public string desc = "";
        public string awardId = "";
        public List<OpActivityTarget> conditionList = [];
    }

    public class OpActivityTarget
    {
        public string desc = "";
        public int targetValue;
    }

    public class OpActivityTab
    {
        public int id;
        public string tabName = "";
        public EmActivityExType type;
        public int index;
        public string processRec = "";
        public string completeRec = "";
    }
}
