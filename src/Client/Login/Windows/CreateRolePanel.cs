/*
 * Lets the player put together a new role and sends it to the server, or enters with an existing
 * role when the typed name already belongs to one. OnOpen leads to ChooseCareer, directly or after
 * the camera animation, and ChooseCareer and ChooseSex both end in ShowRole, which refreshes the
 * name, the sex buttons and the model. Random and typed names alike reach _curRoleName through the
 * input field's Changed event and OnNameChanged, which also decides whether the create or the
 * enter button shows. CreateRole checks that name and the free slots before it sends the request.
 */
using System.Globalization;
using Orrin.Client.App;
using Orrin.Client.Features.Chat;
using Orrin.Engine.Tweens;
using Orrin.Framework.Net;

namespace Orrin.Client.Login;

/// <summary>Creates a new role: one of three careers, a sex and a name.</summary>
public sealed class CreateRolePanel : PanelLogic
{
    /// <summary>
    /// Counted in UTF-16 chars after cleaning. FindError applies a second limit from the settings,
    /// which has an effect only if it is below this one.
    /// </summary>
    private const int MaxNameLength = 12;
    private const float SelectedScale = 1.2f;

    /// <summary>The groups of the careers' buttons in the layout, the first career at 0.</summary>
    private static readonly string[] s_groups = ["lishi", "xiaowei", "chihou"];

    /// <summary>
    /// Same order as s_groups, so index i belongs to Career.Vanguard + i. A new career needs its
    /// group at the matching index and a value directly after the last real career.
    /// </summary>
    private readonly Button[] _careerBtnList = new Button[s_groups.Length];
    private InputField _inputName = null!;
    private Career _curSelectCareer = Career.None;
    private Sex _curSelectSex = Sex.None;
    private string _curRoleName = "";

    /// <summary>The last random name. After a change of career or sex, a name that the player has typed stays.</summary>
    private string _randomName = "";

    /// <summary>
    /// The numbers matter: they are cast to int for the server request, the model and the text
    /// keys, and the loops count up from Vanguard without gaps.
    /// </summary>
    public enum Career
    {
        Vanguard = 1,
        Recluse = 2,
        Slayer = 3,
        None = 4,
    }

    public enum Sex
    {
        Male = 1,
        FeMale = 2,
        None = 3,
    }

    public delegate void RandomCallBack(string name);

    private static Game Game => Instance.Get<Game>()!;

    private static LogicLogin Login => Game.GetLogic<LogicLogin>(EmLogicType.EM_LOGIC_TYPE_LOGIN)!;

    [LiveResult]
    private static LoginStageLoader? Stage => Instance.Get<LoginStageLoader>().OrNull();

    /// <summary>Picks a random name, if possible another than the given one.</summary>
    public static void RandomNameU(int sex, string name, RandomCallBack? callback) =>
        callback?.Invoke(TemplateManager.GetTemplateData<RandomNameData>()?.RandomNameU(sex, name) ?? "");

    /// <summary>Removes most emoji and leading or repeated spaces from an entered name, and limits its length.</summary>
    public static string CleanName(string typed)
    {
        // Each char is compared with its neighbour in the typed text, so of a run of spaces the
        // first one stays, and none stays at the start: "  Ann  Lee" becomes "Ann Lee". One space
        // at the end survives, so that the player can go on with a second word.
        string clean = string.Concat(typed.Where((letter, index) => letter is < '\u2702' or > '\u27B0'
            && (letter != ' ' || (index > 0 && typed[index - 1] != ' '))
            && char.GetUnicodeCategory(letter) is not (UnicodeCategory.Surrogate or UnicodeCategory.PrivateUse
                or UnicodeCategory.OtherNotAssigned)));
        // Cutting comes last, so removed chars don't use up the limit. Surrogates are already
        // gone, so the cut can't split a pair.
        return clean.Length > MaxNameLength ? clean[..MaxNameLength] : clean;
    }

    protected override void OnInit()
    {
        _inputName = Need<InputField>("Name");
        _inputName.Changed.Add(OnNameChanged);
        for (int i = 0; i < s_groups.Length; i++)
        {
            // A local inside the loop gives each button's handler its own career. A handler that
            // captured i would see its final value.
            var career = Career.Vanguard + i;
            _careerBtnList[i] = Need<Button>($"Step1/LeftPanel/{s_groups[i]}/UnChoosed");
            BindButton(_careerBtnList[i], () => ChooseCareer(career), ButtonAniType.none);
        }

        BindButton(Need<Button>("Step1/RightPanel/ChooseSex/Male"), () => ChooseSex(Sex.Male));
        BindButton(Need<Button>("Step1/RightPanel/ChooseSex/Female"), () => ChooseSex(Sex.FeMale));
        BindButton(Need<Button>("RandomNameBtn"), SetRandomName);
        BindButton(Need<Button>("Step1/DownPanel/BtnCreateRole"), CreateRole, coolTime: ChooseRolePanel.RequestCooldownSeconds);
        BindButton(Need<Button>("Step1/DownPanel/EnterGameBtn"), EnterGame, coolTime: ChooseRolePanel.RequestCooldownSeconds);
        BindButton(Need<Button>("Step1/DownPanel/BackBtn"), GoBack);
    }

    protected override void OnOpen(params object?[] showParams)
    {
        if (Stage is not { } stage)
        {
            ChooseCareer(Career.Vanguard);
            return;
        }

        // The window must not cover the entrance of the first role.
        stage.SetActiveUI(false);
        // Until the callback runs, no career is selected and ChooseSex ignores clicks.
        stage.CameraAnimatorCreateRole(() => ChooseCareer(Career.Vanguard));
    }

    /// <summary>
    /// Without this reset, the next opening would call ChooseCareer with the career that is still
    /// selected, and that call would return before showing anything.
    /// </summary>
    protected override void OnClose(bool forceClose)
    {
        (_curSelectCareer, _curSelectSex) = (Career.None, Sex.None);
        Stage?.DestroyUIModel();
    }

    /// <summary>
    /// OnNameChanged shows one of the two buttons and hides the other, so the Enter key follows the
    /// visible one.
    /// </summary>
    protected override Button FindEnterButton() =>
        Need<Button>(Need("Step1/DownPanel/EnterGameBtn").Active ? "Step1/DownPanel/EnterGameBtn" : "Step1/DownPanel/BtnCreateRole");

    protected override Button FindEscapeButton() => Need<Button>("Step1/DownPanel/BackBtn");

    private void ChooseCareer(Career career)
    {
        if (career == _curSelectCareer)
            return;
        _curSelectCareer = career;
        // The first career comes with a male role; later changes of career keep the chosen sex.
        if (_curSelectSex == Sex.None)
            _curSelectSex = Sex.Male;
        // Vanguard (1) reads texts 13 and 17, Slayer (3) reads 15 and 19.
        BindText("Step1/RightPanel/Introduction/Mode2", $"CreateRole_Text_{(int)career + 12}", isPath: true);
        BindText("Step1/RightPanel/Introduction/Feature2", $"CreateRole_Text_{(int)career + 16}", isPath: true);
        for (int i = 0; i < s_groups.Length; i++)
        {
            bool isChosen = Career.Vanguard + i == career;
            Need($"Step1/TopPanel/CareerName{i + 1}").Active = isChosen;
            Need($"Step1/RightPanel/AbilityValue{i + 1}").Active = isChosen;
            _careerBtnList[i].Node.FindChild("Select")!.Active = isChosen;
            _careerBtnList[i].Node.TweenScale(isChosen ? SelectedScale : 1, 0.2);
        }

        ShowRole();
    }

    private void ChooseSex(Sex sex)
    {
        if (sex == _curSelectSex || _curSelectCareer == Career.None)
            return;
        _curSelectSex = sex;
        ShowRole();
    }

    private void ShowRole()
    {
        // A name is replaced only while it is empty or still the last random one. Random names
        // depend on the sex, so a change of sex draws a new one.
        if (_curRoleName.Length == 0 || _curRoleName == _randomName)
            SetRandomName();
        foreach (var (button, sex) in ((string, Sex)[])[("Male", Sex.Male), ("Female", Sex.FeMale)])
        {
            bool isChosen = sex == _curSelectSex;
            Need($"ChooseSex/{button}/Text").Active = !isChosen;
            Need($"ChooseSex/{button}/Text1").Active = isChosen;
            Need($"ChooseSex/{button}/Choosed").Active = isChosen;
        }

        Stage?.ChangeCreateRoleModel((int)_curSelectSex, (int)_curSelectCareer, Need("MainRole"), null);
    }

    /// <summary>
    /// The order matters. Setting the text has to run OnNameChanged at once, which stores the
    /// cleaned name and clears IsProposal. Only then can the proposal be marked and the stored name
    /// be remembered as random. It is read back from _curRoleName because cleaning may have changed
    /// it.
    /// </summary>
    private void SetRandomName() => RandomNameU((int)_curSelectSex, _inputName.Text, name =>
    {
        _inputName.Text = name;
        _inputName.IsProposal = true;
        _randomName = _curRoleName;
    });

    private void OnNameChanged(string typed)
    {
        // A report of the name that is already stored leaves the buttons and IsProposal as they
        // are.
        if (typed == _curRoleName)
            return;
        _inputName.Text = CleanName(typed);
        // The field keeps a space at the end while the player types, but the role's name doesn't:
        // "Ann " counts as "Ann".
        _curRoleName = _inputName.Text.TrimEnd();
        _inputName.IsProposal = false;
        bool isKnown = FindExistingRole() != null;
        (Need("Step1/DownPanel/BtnCreateRole").Active, Need("Step1/DownPanel/EnterGameBtn").Active) = (!isKnown, isKnown);
    }

    /// <summary>The account's existing role with the entered name. The player enters with it instead of creating another one.</summary>
    private ChooseRoleInfo? FindExistingRole()
    {
        // Empty entries and deleted roles are skipped, and the name must match exactly, including
        // upper and lower case.
        var core = Game.GetCore();
        return Enumerable.Range(0, core.GetRoleCount()).Select(core.GetRole).OfType<RoleData>()
            .Where(role => role.Deleted == 0 && role.Name == _curRoleName).Select(ChooseRoleInfo.From).FirstOrDefault();
    }

    private void EnterGame()
    {
        if (FindExistingRole() is { } role)
            ChooseRolePanel.Enter(role);
    }

    private void CreateRole()
    {
        // The last attempt may have created the role, and only failed to enter the world.
        if (FindExistingRole() != null)
        {
            EnterGame();
            return;
        }

        if (FindError() is { } error)
        {
            SystemPrompt.ShowMsgBox(TextManager.GetUIString("UI_Tips"), TextManager.GetString(error));
            return;
        }

        if (Config.useLoginLog)
            LoginLogicLog.GetInstance().StartLog(LoginLogicLog.LogType.Login_create_role_begin,
                LoginLogicLog.Data([("RoleName", _curRoleName)]), bNoAnalytics: true);
        // FindError has just ruled out a full account, so the index isn't −1 here.
        if (!Login.CreateRole(FindFreeIndex(), _curRoleName, (int)_curSelectCareer, (int)_curSelectSex, 0))
        {
            SystemPrompt.ShowMsgBox(TextManager.GetUIString("UI_Tips"), TextManager.GetString("CantProcessRequest"));
            return;
        }

        // When the server has created the role, it sends the new list of roles. Then the role enters automatically.
        Login.SelectedRole = _curRoleName;
        // These are set only after the request was accepted, so a failed one leaves the previous
        // selection and the saved name untouched.
        Config.isNorLogin = Login.IsNewRoleEntry = Login.IsAutoEntrySelectedRole = true;
        Config.SaveRoleName(_curRoleName);
    }

    /// <summary>The text key for an invalid role, or null.</summary>
    private string? FindError()
    {
        // The first failed check decides the message, so a full account is reported only for a
        // name that is otherwise valid.
        if (_curRoleName.Length == 0)
            return "CreateRole_EnterName";
        if (_curRoleName.Length > GameConfigManager.GetIntVal("CreateRoleNameLength"))
            return "CreateRole_NameLengthError";
        if (FilterManager.IsContainFilterWords(_curRoleName))
            return "CreateRole_RoleNameError";
        return FindFreeIndex() < 0 ? "CreateRole_Full" : null;
    }

    /// <summary>The lowest slot without a role; −1 if all are taken. Deleted roles still take their slots.</summary>
    private static int FindFreeIndex()
    {
        var core = Game.GetCore();
        var taken = Enumerable.Range(0, core.GetRoleCount()).Select(i => core.GetRole(i)?.RoleIndex);
        // With slots 0 and 2 taken, the result is 1. OfType drops the nulls of missing roles.
        return Enumerable.Range(0, ChooseRolePanel.ROLECOUNT).Except(taken.OfType<int>()).DefaultIfEmpty(-1).First();
    }

    private void GoBack()
    {
        // In this case there is no return to the choice of roles; going back ends the game
        // session.
        if (GameOrrin.isNewCreateRole)
        {
            Game.TerminateGame();
            return;
        }

        HideSelf();
        UIManager.CreatePanel<ChooseRolePanel>();
    }
}
