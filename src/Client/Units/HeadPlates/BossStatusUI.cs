using System.Globalization;
using Orrin.Client.Scene;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Units;

/// <summary>
/// The health bar of a boss or target at the top of the screen. Strong enemies have several lines behind one another. Lost health stays
/// yellow for a moment.
/// </summary>
[Layout("PlayerHeadPanel/BossStatusUI")]
public sealed class BossStatusUI : UIBase
{
    private const int EliteLines = 3;
    private const int BossLines = 5;
    private const double YellowDelaySeconds = 0.3;

    /// <summary>Enemies further away than this are no danger, and get no bar.</summary>
    private const float MaxDistance = 30;

    /// <summary>Outside dungeons, unhurt enemies that aren't fighting get no bar beyond this distance.</summary>
    private const float MaxPeacefulDistance = 12;

    /// <summary>How fast the yellow part shrinks, as a multiple of its length per second.</summary>
    private const double YellowShrinkRate = 6;

    /// <summary>In lines. A shorter yellow part shrinks as fast as one of this length.</summary>
    private const double MinYellowLength = 0.05;

    private static readonly Color[] s_gageColorList =
        [new(1, 0, 0), new(1, 0.37647f, 0), new(1, 0.58823f, 0), new(1, 0.8f, 0), new(1, 0.91764f, 0)];

    private readonly Dictionary<IconDefine, Node> _icons = [];
    private Node _main = null!;
    private Image _frontLine = null!;
    private Image _yellowImage = null!;
    private Image _backLine = null!;
    private Text _count = null!;
    private Text _percent = null!;
    private Slider _shield = null!;
    private Slider _giant = null!;
    private UISprite _buff = null!;
    private string? _buffId;

    private CGameObject? _shown;
    private int _lines;

    /// <summary>The number shown last, so that texts are only created when it changes.</summary>
    private long _number;

    /// <summary>In lines, like <see cref="_yellow"/>.</summary>
    private double _health;
    private double _yellow;
    private double _yellowSecondsLeft;

    public enum IconDefine
    {
        Monster_WorldBoss = 0,
        Monster_Boss = 1,
        Monster_Elite = 2,
        Flag_White = 3,
        Flag_Red = 4,
        Flag_Blue = 5,
        Hero_1 = 6,
        Hero_2 = 7,
        Hero_3 = 8,
        Hero_1_n = 9,
        Hero_2_n = 10,
        Hero_3_n = 11,
    }

    /// <summary>Shows an object's health while it is alive and near, in place of the last object's.</summary>
    public void UpdateActiveObj(CGameObject? obj)
    {
        if (obj is not { mHp: > 0, mMaxHP: > 0 })
        {
            HideMain();
            return;
        }

        if (_shown == obj)
            return;
        (_shown, _number) = (obj, -1);
        _lines = CNpcObject.bFroTower(obj) ? 1 : CNpcObject.bCheckElite(obj) ? EliteLines : CNpcObject.bCheckBoss(obj) ? BossLines : 1;
        _yellow = _health = HealthInLines(obj);
        _main.Active = true;
        Need("BossHPCount").Active = _lines > 1;
        _percent.Node.Active = _lines == 1;
        Need<Text>("CH_Name").Content = Text.Escape(NameOf(obj));
        Need<Text>("Level_Val").Content = obj.mLevel.ToString(CultureInfo.InvariantCulture);

        // Level 1 isn't shown, since buildings without a level of their own have it.
        Need("Level").Active = Need("Level_Val").Active = obj.mLevel > 1;
        var icon = IconOf(obj);
        foreach (var (kind, node) in _icons)
            node.Active = kind == icon;
        UpdateSlider();
    }

    internal bool IsShown => _main.Active;

    /// <summary>Hides the bar if it belongs to the object.</summary>
    public void HideMain(CGameObject? obj)
    {
        if (_shown == obj)
            HideMain();
    }

    public void HideMain()
    {
        _shown = null;
        _main.Active = false;
    }

    /// <summary>Updates the bar. At a whole number of lines, the front line is empty and the one behind it full.</summary>
    public void UpdateSlider()
    {
        if (_shown is not { mHp: > 0, mMaxHP: > 0, mDataObject: not null })
        {
            HideMain();
            return;
        }

        bool isAtPeace = _shown.mHp == _shown.mMaxHP && _shown.IntOf(ObjPropDefine.PropFightState, 0) == 0
            && !GameSceneManager.IsSecretScene();
        _main.Active = ObjectManager.mRole is not { mVisualTrans: not null } role
            || MathUtils.Distance2DLessEqual(role.Position, _shown.Position, isAtPeace ? MaxPeacefulDistance : MaxDistance);
        ShowBuff(_shown.TextOf(ObjPropDefine.PropBuffDisplayID));
        UpdateYellowGageHP(HealthInLines(_shown));
        int line = (int)_health;
        (_frontLine.FillAmount, _frontLine.Color) = ((float)(_health - line), s_gageColorList[line % s_gageColorList.Length]);
        _yellowImage.FillAmount = (float)Math.Min(_yellow - line, 1);
        _backLine.Node.Active = line > 0;
        if (line > 0)
            _backLine.Color = s_gageColorList[(line - 1) % s_gageColorList.Length];
        ShowBar(_shield, _shown.mShield, _shown.mMaxShield);
        ShowBar(_giant, _shown.gaintVal, _shown.maxGaintVal);

        if (_lines > 1)
            ShowNumber(_count, (long)Math.Ceiling(_health), "");
        else if (CNpcObject.bFroTower(_shown))
            ShowNumber(_percent, _shown.mHp, "");
        else
            ShowNumber(_percent, (long)Math.Round(_health * 100, MidpointRounding.AwayFromZero), "%");
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        _main = Need("Main");
        (_frontLine, _yellowImage, _backLine) = (Need<Image>("FrontSpr"), Need<Image>("YellowSpr"), Need<Image>("NextColorSpr"));
        (_count, _percent) = (Need<Text>("Label_GaugeCount"), Need<Text>("PlayerHPText"));
        (_shield, _giant) = (Need<Slider>("ProgressShiled"), Need<Slider>("ProgressBarGaint"));
        _buff = Need<UISprite>("Buff");
        foreach (var icon in Enum.GetValues<IconDefine>())
        {
            string name = icon switch
            {
                IconDefine.Monster_WorldBoss => "Monster_Boss01",
                IconDefine.Monster_Boss => "Monster_Boss02",
                _ => icon.ToString()
            };
            if (Node.FindChild(name).OrNull() is { } node)
                _icons[icon] = node;
        }
    }

    protected override void OnFrame()
    {
        if (_shown != null)
            UpdateSlider();
    }

    private double HealthInLines(CGameObject obj) => (double)obj.mHp * _lines / obj.mMaxHP;

    /// <summary>The yellow part stays at the previous health for a moment, then shrinks to the current one.</summary>
    private void UpdateYellowGageHP(double health)
    {
        if (health < _health && _yellow <= _health)
            _yellowSecondsLeft = YellowDelaySeconds;
        _health = health;
        double seconds = World.Clock.FrameTime;
        if ((_yellowSecondsLeft -= seconds) <= 0)
            _yellow -= YellowShrinkRate * seconds * Math.Max(MinYellowLength, _yellow - health);
        _yellow = Math.Max(_yellow, health);
    }

    private static void ShowBar(Slider bar, int value, int max)
    {
        bar.Node.Active = max > 0;
        if (max > 0)
            bar.Value = (float)value / max;
    }

    private void ShowBuff(string id)
    {
        if (id == _buffId)
            return;
        _buffId = id;
        _buff.Node.Active = id.Length > 0 && TemplateManager.GetTemplateData<BufferClientData>()?.GetTemplate(id) is { Icon.Length: > 0 };
        if (_buff.Node.Active)
            _buff.spriteName = TemplateManager.GetTemplateData<BufferClientData>()!.GetTemplate(id)!.Icon;
    }

    private void ShowNumber(Text text, long number, string unit)
    {
        if (number != _number)
            text.Content = (_number = number).ToString(CultureInfo.InvariantCulture) + unit;
    }

    private static string NameOf(CGameObject obj)
    {
        if (CNpcObject.bFlagNpc(obj))
            return UtilTools.FormatWith(TextManager.GetNameString(obj.mConfig), obj.mstrGuildName).Split('(')[0];
        return TextManager.GetNameString(obj.Name.Length > 0 ? obj.Name : obj.mConfig) ?? "";
    }

    private static IconDefine IconOf(CGameObject obj) => obj switch
    {
        CPlayerObject or CNpcObject { mNpcInfo.NpcType: (int)CNpcObject.NpcType.MirrorNpc } => IconOfPlayer(obj),
        CNpcObject when CNpcObject.bBattleNpc(obj) => IconOfPlayer(obj),
        CNpcObject { mNpcInfo.NpcType: (int)CNpcObject.NpcType.Elite } => IconDefine.Monster_Elite,
        CNpcObject { mNpcInfo.NpcType: (int)CNpcObject.NpcType.WorldBOSS } => IconDefine.Monster_WorldBoss,
        _ => IconDefine.Monster_Boss,
    };

    private static IconDefine IconOfPlayer(CGameObject player) =>
        player.job is >= 1 and <= 3 ? (player.sex == 1 ? IconDefine.Hero_1 : IconDefine.Hero_1_n) + player.job - 1
            : IconDefine.Monster_Boss;
}
