using System.Globalization;
using Orrin.Client.Objects;
using Orrin.Client.Ui;
using Orrin.Client.Util;
using Orrin.Engine;
using Orrin.Engine.Windows;

namespace Orrin.Client.Units;

/// <summary>
/// The bar at the top of the screen for the health of a boss or a target. Strong ones have several lines one behind the other. What a blow has taken
/// stays yellow for a moment.
/// </summary>
public sealed class BossStatusUI : UIBase
{
    private const int LinesOfElite = 3;
    private const int LinesOfBoss = 5;
    private const double YellowRests = 0.3;
    private const float YellowShrinks = 2;

    private static readonly Color[] m_GageColorList =
    [
        new(0.77f, 0.28f, 0.18f), new(0.86f, 0.42f, 0.16f), new(0.86f, 0.56f, 0.2f), new(0.84f, 0.68f, 0.27f), new(0.85f, 0.78f, 0.45f),
    ];

    private CGameObject? _shown;

    /// <summary>In lines, like everything here.</summary>
    private float _health;
    private float _yellow;
    private double _yellowRests;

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

    private int Lines => CNpcObject.bFroTower(_shown) ? 1 : CNpcObject.bCheckElite(_shown) ? LinesOfElite : CNpcObject.bCheckBoss(_shown) ? LinesOfBoss : 1;

    /// <summary>Shows an object's health until it has none or goes.</summary>
    public void UpdateActiveObj(CGameObject? obj)
    {
        if (obj is not { mHp: > 0, mMaxHP: > 0 })
        {
            HideMain();
            return;
        }

        if (_shown?.mstrIdent == obj.mstrIdent)
            return;
        _shown = obj;
        _yellow = _health = HealthInLines(obj);
        Need("Main").Active = true;
        BindText(GetText("CH_Name"), NameOf(obj), translate: false);
        BindText(GetText("Level_Val"), obj.mLevel.ToString(CultureInfo.InvariantCulture), translate: false);
        var icon = IconOf(obj);
        foreach (var node in Need("Icons").Children)
            node.Active = node.Name == icon.ToString();
        Refresh();
    }

    public void HideMain()
    {
        _shown = null;
        Need("Main").Active = false;
    }

    protected override void OnFrame()
    {
        if (_shown == null)
            return;
        if (_shown.mHp <= 0 || _shown.mDataObject == null)
        {
            HideMain();
            return;
        }

        float health = HealthInLines(_shown);
        if (health != _health && _yellow <= _health)
            _yellowRests = YellowRests;
        bool hasYellow = _yellow > health;
        _health = health;
        if (hasYellow && (_yellowRests -= World.Clock.FrameTime) <= 0)
            _yellow = Math.Max(health, _yellow - YellowShrinks * (float)World.Clock.FrameTime * Math.Max(1, _yellow - health));
        else if (!hasYellow)
            _yellow = health;
        Refresh();
    }

    /// <summary>A whole number of lines shows as the full line behind an empty one.</summary>
    private void Refresh()
    {
        int line = (int)_health;
        float rest = _health - line;
        Fill("FrontSpr", rest, m_GageColorList[line % m_GageColorList.Length]);
        Fill("YellowSpr", (int)_yellow > line ? 1 : _yellow - line, null);
        Fill("NextColorSpr", line > 0 ? 1 : 0, m_GageColorList[(line + m_GageColorList.Length - 1) % m_GageColorList.Length]);
        ShowPart("ProgressShiled", _shown!.mShield, _shown.mMaxShield);
        ShowPart("ProgressBarGaint", _shown.gaintVal, _shown.maxGaintVal);

        int lines = Lines;
        Need("BossHPCount").Active = lines > 1;
        Need("PlayerHPText").Active = lines == 1;
        if (lines > 1)
            SetNumber("Label_GaugeCount", rest > 0 ? line + 1 : line, "×{0}");
        else if (CNpcObject.bFroTower(_shown))
            SetNumber("PlayerHPText", _shown.mHp, "{0}");
        else
            SetNumber("PlayerHPText", (long)Math.Ceiling(_health * 100), "{0}%");
    }

    private float HealthInLines(CGameObject obj) => (float)((double)obj.mHp / obj.mMaxHP * Lines);

    private void Fill(string name, float amount, Color? color)
    {
        var image = Need<Image>(name);
        image.FillAmount = amount;
        if (color is { } given)
            image.Color = given;
    }

    private void ShowPart(string name, int value, int most)
    {
        if (Node.FindChild(name).OrNull() is not { } bar)
            return;
        bar.Active = most > 0;
        if (most > 0 && bar.GetComponent<Slider>() is { } slider)
            slider.Value = (float)value / most;
    }

    /// <summary>Texts are made only when they change.</summary>
    private void SetNumber(string name, long number, string format)
    {
        if (_numbers.TryGetValue(name, out long known) && known == number)
            return;
        _numbers[name] = number;
        Need<Text>(name).Content = string.Format(CultureInfo.InvariantCulture, format, number);
    }

    private readonly Dictionary<string, long> _numbers = [];

    private static string NameOf(CGameObject obj)
    {
        if (CNpcObject.bFlagNpc(obj))
            return UtilTools.FormatWith(TextManager.GetNameString(obj.mConfig), obj.mstrGuildName).Split('(')[0];
        return TextManager.GetNameString(obj.Name.Length > 0 ? obj.Name : obj.mConfig) ?? "";
    }

    private static IconDefine IconOf(CGameObject obj) => obj switch
    {
        CPlayerObject or CNpcObject { mNpcInfo.NpcType: (int)CNpcObject.NpcType.MirrorNpc } => IconOfHero(obj),
        CNpcObject when CNpcObject.bBattleNpc(obj) => IconOfHero(obj),
        CNpcObject { mNpcInfo.NpcType: (int)CNpcObject.NpcType.Elite } => IconDefine.Monster_Elite,
        CNpcObject { mNpcInfo.NpcType: (int)CNpcObject.NpcType.WorldBOSS } => IconDefine.Monster_WorldBoss,
        _ => IconDefine.Monster_Boss,
    };

    private static IconDefine IconOfHero(CGameObject hero) =>
        hero.job is >= 1 and <= 3 ? (hero.sex == 1 ? IconDefine.Hero_1 : IconDefine.Hero_1_n) + hero.job - 1 : IconDefine.Monster_Boss;
}
