/*
 * Edits the player's own name and gender and sends the change to the server. Open fills the inputs
 * from the user's data and shows either the free changes left or the price. Refresh enables the
 * apply button only while something differs from the saved data. Apply checks the name, asks for
 * confirmation if the next change costs money, and then calls Send, whose reply closes the window
 * or shows the error.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables;
using Kiv.Tables.Config;
using static Kiv.Client.Stages.StageEnum;

namespace Kiv.Client.Profile;

/// <summary>
/// Lets the player change their name and gender. The first changes are free. Only the lobby has this window, because rooms and the plaza
/// keep the name with which a player came.
/// </summary>
[ScreenOf(kLobby)]
public sealed class StageImplModifyUserInfo() : StagePopup(UISlotType.kProfile_Popup_ModifyUserInfo)
{
    /// <summary>
    /// The position of a gender here is the index of its toggle, both when Open selects one and
    /// when Chosen reads it. Reordering this array without the toggles would save the wrong gender.
    /// </summary>
    private static readonly Gender[] Genders = [Gender.GENDER_MALE, Gender.GENDER_FEMALE, Gender.GENDER_NONE];

    private ProxyData_Profile_ModifyUserInfoPopup _view = null!;
    private Lifetime _life = new();
    private Action? _openMoneyShop;

    private static UserData.ServerDataDef Me => DataManager.User.ServerData;
    private static int Shortest => ConfigGlobalTable.GetInt("User:NicknameLengthMin");
    private static int Longest => ConfigGlobalTable.GetInt("User:NicknameLengthMax");
    /// <summary>
    /// The price of the next change, looked up by the number of changes made so far. It is read
    /// anew at each use, so it follows that number.
    /// </summary>
    private static ConfigPriceProfileEditTable.ConfigPriceProfileEditData Cost => ConfigPriceProfileEditTable.Get()!.GetNext((int)Me.ProfileEditCount)!;

    private string Nickname => _view.NickNameInput.Text;
    private Gender Chosen => Genders[_view.GendersToggleGroup.GetSelectedIndex()];

    /// <param name="openMoneyShop">Opens the shop that sells money; null where no shop is available.</param>
    public void Open(Action? openMoneyShop)
    {
        // A second call must not overwrite what the player has already typed.
        if (IsVisible)
            return;
        base.Open(null);
        (_view, _life, _openMoneyShop) = (ShowView<ProxyData_Profile_ModifyUserInfoPopup>(), new(), openMoneyShop);
        _view.CloseButton.Value = () => Close();
        _view.ApplyChangeButton.Value = Apply;
        _view.NickNameInput.OnChanged = Refresh;
        _view.Rule.Value = I18N.Format("PROFILE:MSG_NICKNAME_RULE", Shortest, Longest);
        _view.NickNameInput.Input.ContentType = ContentType.Name;
        _view.NickNameInput.Show(Me.Nickname, Longest, Shortest);
        _view.NickNameInput.Input.TakeCursor();
        _view.GendersToggleGroup.Bind(Array.IndexOf(Genders, Me.Gender.Value), _ => Refresh());
        // With a FreeCount of 2 and one change made, 1 is left and the free label shows. After the
        // second change 0 is left and the price label takes its place.
        var free = ConfigPriceProfileEditTable.Get()!.FreeCount - Me.ProfileEditCount;
        _view.FreeChangeLabelActive.Value = free > 0;
        _view.PaidChangeLabelActive.Value = free <= 0;
        _view.FreeChangeCountText.Value = I18N.Format("COMMON:WORD_CHANGE_FREE_LEFT", free);
        _view.EditPrice.Show((EMoneyType)Cost.MoneyType, Cost.Price);
        Refresh();
    }

    protected override void OnClosing() => _life.Dispose();

    private void Refresh() => _view.ApplyChangeButton.Enable = Nickname != Me.Nickname || Chosen != Me.Gender;

    /// <summary>
    /// Runs the checks in order and reports only the first that fails. The price comes last, so the
    /// player is never asked to pay for a name that these checks reject.
    /// </summary>
    private void Apply()
    {
        if (Nickname.Length < Shortest || Nickname.Length > Longest)
            Tell.Box(ErrorCode.EC_USER_NICKNAME_INVALID_LENGTH);
        else if (!StringUtility.GetRegexForNicknameValidation(Longest).IsMatch(Nickname))
            Tell.Box(ErrorCode.EC_USER_NICKNAME_INVALID_CHARACTER);
        else if (BannedWordManager.Instance.FindReservedWordIncluded(Nickname).Any())
            Tell.Box(ErrorCode.EC_INVALID_TEXT_FILTER);
        else if (Cost.Price <= 0)
            Send();
        else
            _life.Confirm("", I18N.Get("CLUB:MSG_CONFIRM_CHANGE_INFO"), Send,
                new() { Prices = [new((EMoneyType)Cost.MoneyType, Cost.Price)] });
    }

    private void Send()
    {
        // Prevents a second press while the request runs. After an error Refresh sets the button
        // again.
        _view.ApplyChangeButton.Enable = false;
        // Bound to the current lifetime before sending, because _life may belong to a later window
        // when the reply comes. The success message itself isn't guarded, so it also appears if
        // the window was closed meanwhile.
        var close = _life.Guard(() => Close());
        KivGameServerManager.Instance.SendRequestChangeBasicProfile(Me.LoginID, Nickname == Me.Nickname ? "" : Nickname, Chosen, () =>
        {
            Tell.Line("COMMON:MSG_INFO_CHANGE_SUCCESSFUL");
            close();
        }, _life.Guard<ErrorCode>(code =>
        {
            Refresh();
            // The way to the shop is offered only if Open received one; otherwise this error gets
            // a plain box like the others.
            if (code == ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND && _openMoneyShop != null)
                _life.Confirm("", I18N.Get("COMMON:MSG_NOT_ENOUGH_DIAMOND"), (() => Close()) + _openMoneyShop);
            else
                Tell.Box(code);
        }));
    }
}

public sealed class ProxyData_Profile_ModifyUserInfoPopup : ProxyData
{
    public readonly ButtonField ApplyChangeButton = new(), CloseButton = new();
    public readonly BoolField FreeChangeLabelActive = new(), PaidChangeLabelActive = new();
    public readonly StringField Rule = new(), FreeChangeCountText = new();
    public readonly ToggleGroupField GendersToggleGroup = new();
    public LimitedTextEditor NickNameInput = null!;
    public PriceTag EditPrice = null!;
}
