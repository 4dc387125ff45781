/*
 * Parses the JSON documents of the start and keeps their values in static properties. SetHttpInfo,
 * SetProfileInfo and SetServerList each hand Read an action, and Read turns the exceptions of an
 * unusable document into a logged error and the result false. The order of calls matters:
 * SetProfileInfo fills placeholders in mstrNoticeUrl and mstrServersUrl, so both must be set
 * before it, as must packageInfo and reviewVersion, which decide the environment. SetHttpInfo must
 * follow it, because ucServerIP is inserted while the addresses are stored.
 */
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Nodes;
using Orrin.Client.Login;

namespace Orrin.Client.App;

/// <summary>The documents that are loaded at start.</summary>
public static partial class Config
{
    private const string UcServerIPStr = "{ucServerIP}";
    private const string ChannelIdStr = "{channelId}";
    private const string NspIdStr = "{nspId}";
    private const string EnvIdStr = "{envId}";

    private static readonly Dictionary<string, string> s_serviceUrls = [];

    /// <summary>The download page of a newer program.</summary>
    public static string appUrl { get; set; } = "";

    /// <summary>
    /// Compared with the package's versionName in mbVerifyVersion, which makes SetProfileInfo read
    /// "env" instead of "testEnv".
    /// </summary>
    public static string reviewVersion { get; set; } = "";

    /// <summary>The address from which the version data was loaded.</summary>
    public static string DossUrl { get; set; } = "";

    public static string mstrProfileUrl { get; set; } = "";

    public static string mstrServersUrl { get; set; } = "";

    public static string mstrNoticeUrl { get; set; } = "";

    public static string mstrCustomInfoUrl { get; set; } = "";

    /// <summary>
    /// While this is empty, damaged bundles can't be repaired. GetRemotedABUrl adds the slash that
    /// follows it.
    /// </summary>
    public static string mstrRemotedABRootUrl { get; set; } = "";

    /// <summary>Damaged bundles aren't downloaded again.</summary>
    public static bool disableAssetRepair { get; set; }

    /// <summary>Players enter their account or come as guests; otherwise the platform signs them in.</summary>
    public static bool IsLocalLogin { get; set; }

    public static int remotedALLVersion { get; set; }

    public static int remotedRVLVersion { get; set; }

    public static int remotedLVLVersion { get; set; }

    public static int remotedAppVersionCode { get; set; }

    public static string ucServerIP { get; private set; } = "";

    public static string groupId { get; private set; } = "";

    public static string channel { get; private set; } = "";

    public static long gameId { get; private set; }

    public static long envId { get; private set; }

    public static Dictionary<int, string> mServerGroupDic { get; } = [];

    /// <summary>The servers in the order of the list.</summary>
    public static List<ServerInfo> mDictServerList { get; } = [];

    /// <summary>The notices' document.</summary>
    public static string mstrServerNotice { get; private set; } = "";

    /// <summary>The user agreement's document.</summary>
    public static string mstrProtocol { get; private set; } = "";

    public static void SetServerNotice(string content) => mstrServerNotice = content;

    public static void SetProtocol(string xmlString) => mstrProtocol = xmlString;

    /// <summary>The address of a service, or an empty text.</summary>
    public static string GetStringHttpVal(string key) => s_serviceUrls.GetValueOrDefault(key, "");

    /// <summary>Loads the addresses of the services. In them, "{ucServerIP}" stands for the address in the profile.</summary>
    public static bool SetHttpInfo(string content) => Read(content, document =>
    {
        // Entries are merged into the stored ones: a repeated key takes the later address, and
        // keys that the document lacks keep theirs.
        foreach (var entry in Required(document, "httpInfoList").AsArray())
            s_serviceUrls[Required(entry, "Key").ToString()] = Required(entry, "Value").ToString().Replace(UcServerIPStr, ucServerIP);
    });

    /// <summary>Loads the service's profile, and inserts its values into the addresses of the server list and the notices.</summary>
    public static bool SetProfileInfo(string content) => Read(content, document =>
    {
        (string url, string group, string from) = (TextOf(document["chargeUrl"]), TextOf(document["group"]), TextOf(document["channel"]));
        (long game, long environment) = (NumberOf(document["gameId"]), NumberOf(document[mbVerifyVersion ? "env" : "testEnv"]));
        (ucServerIP, groupId, channel, gameId, envId) = (url, group, from, game, environment);
        // By now all values have been read, so a missing number has left the old ones untouched.
        // Replacing uses up the placeholders: another profile only affects these addresses if they
        // are set anew first.
        mstrNoticeUrl = mstrNoticeUrl.Replace(NspIdStr, groupId);
        // With channel "a" and environment 7, "list_{channelId}_{envId}" becomes "list_a_7".
        mstrServersUrl = mstrServersUrl.Replace(ChannelIdStr, channel).Replace(EnvIdStr, envId.ToString(CultureInfo.InvariantCulture));
    });

    /// <summary>Loads the list of servers in place of the old one.</summary>
    public static bool SetServerList(string content) => Read(content, document =>
    {
        // The new list is built aside, so a document that fails halfway leaves the old one
        // complete.
        var groups = new Dictionary<int, string>();
        var servers = new List<ServerInfo>();
        foreach (var node in document.AsArray())
        {
            // Entries that aren't objects are skipped, but a group without a valid number rejects
            // the whole document.
            if (node is not JsonObject group)
                continue;
            int id = (int)NumberOf(group["group"]);
            // If two groups share a number, the later name wins and the servers of both are kept.
            groups[id] = TextOf(group["name"]);
            foreach (var server in group["servers"] as JsonArray ?? [])
                if (server is JsonObject entry)
                    servers.Add(ReadServer(entry, id));
        }

        // The collections are refilled rather than replaced, so references to them stay valid.
        mServerGroupDic.Clear();
        foreach (var (id, name) in groups)
            mServerGroupDic[id] = name;
        mDictServerList.Clear();
        mDictServerList.AddRange(servers);
    });

    /// <summary>
    /// A server needs an id, a port and a state; missing texts become empty and missing flags 0.
    /// </summary>
    private static ServerInfo ReadServer(JsonObject entry, int group) => new()
    {
        ID = Required(entry, "id").ToString(),
        Name = TextOf(entry["name"]),
        IP = TextOf(entry["ip"]),
        Port = (int)NumberOf(entry["port"]),
        State = (int)NumberOf(entry["state"]),
        Recommend = FlagOf(entry["recommend"]),
        NewService = FlagOf(entry["new"]),
        IsHttp = FlagOf(entry["charged"]),
        AreaGroupId = group,
        Sremark = TextOf(entry["description"]),
        openTime = entry["openTime"] == null ? 0 : NumberOf(entry["openTime"]),
        serverId = TextOf(entry["serverId"]),
    };

    /// <summary>
    /// A JSON null counts as missing too.
    /// </summary>
    private static JsonNode Required(JsonNode? owner, string member) => owner?[member] ?? throw new FormatException($"{member} is missing");

    /// <summary>
    /// Only JSON strings count: the number 5 gives an empty text.
    /// </summary>
    private static string TextOf(JsonNode? node) => node is JsonValue value && value.TryGetValue(out string? text) ? text : "";

    /// <summary>
    /// Takes 12 as well as "12"; 1.5, an empty text or a missing value throws a FormatException.
    /// </summary>
    private static long NumberOf(JsonNode? node) =>
        long.Parse(node?.ToString() ?? throw new FormatException("a number is missing"),
            NumberStyles.Integer, CultureInfo.InvariantCulture);

    /// <summary>
    /// Only a JSON true gives 1; the text "true" and the number 1 give 0.
    /// </summary>
    private static int FlagOf(JsonNode? node) => node?.GetValueKind() == JsonValueKind.True ? 1 : 0;

    /// <summary>
    /// Exceptions of other types than those listed reach the caller.
    /// </summary>
    private static bool Read(string content, Action<JsonNode> apply)
    {
        try
        {
            // The document "null" is valid JSON but parses to a null reference.
            apply(JsonNode.Parse(content) ?? throw new FormatException("the document is empty"));
            return true;
        }
        catch (Exception error) when (error is JsonException or FormatException or InvalidOperationException
            or OverflowException or ArgumentException)
        {
            LogSystem.LogError("configuration document can't be used: ", error.Message);
            return false;
        }
    }
}
