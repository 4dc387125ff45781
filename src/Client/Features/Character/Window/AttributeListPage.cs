/*
 * Lists the role's attributes and explains them in a pop-up. The table s_attributes drives the
 * page: its keys are the names of the line nodes, and its values say which properties to read, how
 * to format them and which text explains them. OnInit binds the clicks and highlights the career's
 * main attribute; OnOpen subscribes to the properties and fills the lines through Show. TextOf is
 * public so that AttributePage shows the same texts. Clicks on lines and tips end in Explain,
 * which fills and places the one shared pop-up.
 */
using System.Globalization;

namespace Orrin.Client.Features.Character;

/// <summary>The list of the role's attributes. A click on one explains it.</summary>
[Layout("CharacterMainPanel/AllPanel/Right/CharacterPanel/PropBG")]
public sealed class AttributeListPage : SubPanelLogic
{
    private static readonly Color s_mainAttributeColor = Color.FromBytes(236, 207, 147);

    /// <summary>The attributes by their nodes: the role's properties, their format, and the key of the explanation.</summary>
    private static readonly Dictionary<string, (string[] Properties, Func<int[], string> Format, string HelpKey)> s_attributes = new()
    {
        ["SNH"] = ([ObjPropDefine.PropStr], NotNegative, "SNH"),
        ["Agile"] = ([ObjPropDefine.PropDex], NotNegative, "Agile"),
        ["PNY"] = ([ObjPropDefine.PropSta], NotNegative, "PNY"),
        ["ATK"] = ([ObjPropDefine.PropMinAttack, ObjPropDefine.PropMaxAttack], Range, "ATK"),
        ["DEF"] = ([ObjPropDefine.PropDefend], Plain, "Defend"),
        ["HP"] = ([ObjPropDefine.PropMaxHP], Plain, "HP"),
        ["HIT"] = ([ObjPropDefine.PropHit], PercentFromZero, "HIT"),
        ["Dodge"] = ([ObjPropDefine.PropMiss], PercentFromZero, "Dodge"),
        ["Crit"] = ([ObjPropDefine.PropCrit], PercentFromZero, "CRT"),
        ["Tenacity"] = ([ObjPropDefine.PropToug], PercentFromZero, "CRTR"),
        ["Gaint"] = ([ObjPropDefine.PropMaxGaintVal], Plain, "Gaint"),
        ["GaintDown"] = ([ObjPropDefine.PropGaintDecHurtRate], PercentFromHundredths, "GaintDecHurtRate"),
        ["SuckBlood"] = (["SuckBlood"], Percent, "SuckBlood"),
        ["VersoInjure"] = (["VersoInjure"], Percent, "VersoInjure"),
        ["IncreaseInjure"] = (["IncreaseInjure"], Percent, "IncreaseInjure"),
        ["ReduceInjure"] = (["ReduceInjure"], Percent, "ReduceInjure"),
        ["IncreaseBlood"] = (["IncreaseBlood"], Percent, "IncreaseBlood"),
        ["ReduceCold"] = (["ReduceCold"], Percent, "ReduceCold"),
        ["CritBaseHarm"] = (["CritBaseHarm"], Percent, "CritBaseHarm"),
        ["IncreaseSkillLevel"] = (["IncreaseSkillLevel"], Plain, "IncreaseSkillLevel"),
    };

    /// <summary>The text that players see for an attribute.</summary>
    /// <param name="attribute">The name of its node.</param>
    public static string TextOf(CGameObject role, string attribute) => attribute == "HP"
        ? role.LongOf(ObjPropDefine.PropMaxHP).ToString("N0", CultureInfo.InvariantCulture)
        : s_attributes[attribute].Format([.. s_attributes[attribute].Properties.Select(property => role.IntOf(property, 0))]);

    /// <summary>Shows an attribute's explanation below its line.</summary>
    public void ShowPropInfo(string propName, Node anchor)
    {
        // Attributes named in the MainProp setting have a text for each career: for job 1, "SNH"
        // gives CharacterPanel_SNH_PopupDesc_1, while an attribute outside the setting, such as
        // "HP", gives CharacterPanel_HP_PopupDesc. The name is the HelpKey, which can differ from
        // the node's name, as "Defend" does from "DEF".
        bool isMain = GameConfigManager.GetStrVal("MainProp").Contains(propName, StringComparison.Ordinal);
        Explain($"CharacterPanel_{propName}_PopupDesc{(isMain ? $"_{ObjectManager.mRole?.job}" : "")}", anchor);
    }

    /// <summary>Explains why an attribute is the most important one for the role's career.</summary>
    public void ShowPropTipInfo(string propName, Node anchor) => Explain($"CharacterPanel_{propName}_PopupDescTip", anchor);

    protected override void OnInit()
    {
        foreach (var (name, attribute) in s_attributes)
        {
            // Each key of the table needs a child node of the same name with a Button, or the
            // setup fails here.
            Node line = LineOf(name);
            BindButton(line.GetComponent<Button>(), () => ShowPropInfo(attribute.HelpKey, line));
        }
        BindButton(Need<Button>("PopUp"), () => Need("PopUp").Active = false);
        BindButton(Need<Button>("Closed"), static () => UIManager.GetPanelScript<CharacterMainPanel>()?.ShowTab(CharacterTab.PropertyTab));
        BindButton(Need<Button>("help"), ShowHelp);
        HighlightMainAttribute();
    }

    protected override void OnOpen(params object?[] args)
    {
        // A pop-up left open last time would otherwise still show its old explanation.
        Need("PopUp").Active = false;
        if (ObjectManager.mRole is not { } role)
            return;
        // Covers all properties in the table, so ATK subscribes to both its minimum and its
        // maximum. HP is included too, although TextOf reads it as a long and bypasses its format.
        // A change to any one of them refreshes every line.
        foreach (string property in s_attributes.Values.SelectMany(attribute => attribute.Properties))
            role.Changes(property).Add(this, Show);
        // Fills the lines with the current values, without waiting for a change.
        Show(role);
    }

    /// <summary>
    /// Groups digits the same way in every system language: 12345 becomes "12,345".
    /// </summary>
    private static string Plain(int[] values) => values[0].ToString("N0", CultureInfo.InvariantCulture);

    private static string NotNegative(int[] values) => values[0] < 0 ? "0" : Plain(values);

    private static string Percent(int[] values) => Plain(values) + "%";

    /// <summary>
    /// A negative value becomes "0" without a percent sign, whereas 0 itself becomes "0%".
    /// </summary>
    private static string PercentFromZero(int[] values) => values[0] < 0 ? "0" : Percent(values);

    /// <summary>
    /// The value counts hundredths of a percent: 1250 becomes "12.5%". Dividing by a float keeps
    /// the fraction.
    /// </summary>
    private static string PercentFromHundredths(int[] values) =>
        values[0] < 0 ? "0%" : (values[0] / 100f).ToString(CultureInfo.InvariantCulture) + "%";

    /// <summary>
    /// Expects the minimum first and the maximum second, as the ATK entry lists them. The minimum
    /// is raised to 0 and the maximum to the minimum, so -5 and 3 give "0 ~ 3", and 120 and 90 give
    /// "120 ~ 120".
    /// </summary>
    private static string Range(int[] values)
    {
        int min = Math.Max(0, values[0]);
        return string.Create(CultureInfo.InvariantCulture, $"{min:N0} ~ {Math.Max(min, values[1]):N0}");
    }

    private Node LineOf(string attribute) => Node.FindChild(attribute)!;

    private void Show(CGameObject role)
    {
        foreach (string name in s_attributes.Keys)
            LineOf(name).FindChild("Num")!.GetComponent<Text>()!.Content = TextOf(role, name);
    }

    /// <summary>Highlights the most important attribute for the role's career, with a button that explains why.</summary>
    private void HighlightMainAttribute()
    {
        // Without a role, the lookup uses job 0; a missing row gives an empty name and therefore
        // no highlight. The career is read in OnInit, not at each opening.
        string main = TemplateManager.GetTemplateData<RolePropByJobData>()?.Find(ObjectManager.mRole?.job ?? 0)?.MainProp ?? "";
        // Only these three lines need a Tip node. Their node names equal their help keys, so the
        // same name serves to find the line and to build the key of the text.
        if (main is not ("SNH" or "Agile" or "PNY"))
            return;
        Node line = LineOf(main);
        foreach (string text in (ReadOnlySpan<string>)["Num", "Text"])
            line.FindChild(text)!.GetComponent<Text>()!.Color = s_mainAttributeColor;
        line.FindChild("Tip")!.Active = true;
        BindButton(line.FindChild("Tip")!.GetComponent<Button>(), () => ShowPropTipInfo(main, line));
    }

    private void ShowHelp()
    {
        // Does nothing if the career has no row. Otherwise the four descriptions are joined into
        // one text, each on its own line.
        if (TemplateManager.GetTemplateData<RolePropByJobData>()?.Find(ObjectManager.mRole?.job ?? 0) is { } texts)
            UIManager.CreatePanel<SystemTips>(true, TextManager.GetUIString("CharacterPanel_Title"),
                string.Join('\n',
                    new[] { texts.SNHDesc, texts.AgileDesc, texts.PNYDesc, texts.TotalDesc }.Select(text => TextManager.GetString(text))));
    }

    private void Explain(string key, Node anchor)
    {
        Need<Text>("PopUp/BG/Desc").Content = TextManager.GetUIString(key);
        Need("PopUp").Active = true;
        Area box = Need("PopUp/BG").Area!, line = anchor.Area!;
        // Starts from the line's position every time, so the offset below doesn't add up over
        // several clicks.
        box.Node.Position = line.Node.Position;
        // Half of both heights plus 6 is the distance between the centres: a box of 100 and a line
        // of 30 give 71, which leaves a gap of 6 if both are positioned by their centres.
        box.AnchoredPosition -= new System.Numerics.Vector2(0, (box.Height + line.Height) / 2 + 6);
    }
}
