/*
 * Shows text layout in several languages and styles. Text draws a title, then a grid with one card
 * per entry in Languages, then a line of samples in other styles. The local Write creates a text
 * and returns its layout for further settings. Fonts.Speak sets the current language for all
 * texts, so each card must choose its language, write its text and have it laid out before the
 * next card begins.
 */
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Text;

namespace Kiv.Lab.Engine;

internal static class TextScenes
{
    private static readonly (string Language, string Text)[] Languages =
    [
        ("en", "Drop a bubble, step back and watch it burst. Pop trapped players before their friends come!"),
        ("es", "Suelta una burbuja, aléjate y mira cómo estalla. ¡Revienta a los atrapados antes de que lleguen sus amigos!"),
        ("pt", "Solte uma bolha, afaste-se e veja-a estourar. Estoure os presos antes que os amigos cheguem!"),
        ("id", "Jatuhkan gelembung, mundur, lalu lihat ia meletus. Pecahkan lawan sebelum temannya datang!"),
        ("vi", "Thả bong bóng, lùi lại và xem nó vỡ. Hãy làm nổ đối thủ bị nhốt trước khi đồng đội đến cứu!"),
        ("ko", "물풍선을 놓고 물러서서 터지는 것을 보세요. 친구가 오기 전에 갇힌 상대를 터뜨리세요!"),
        ("zh-Hans", "放下水泡，退后几步，看它爆开。在队友赶来之前，戳破被困住的对手！"),
        ("zh-Hant", "放下水泡，退後幾步，看它爆開。在隊友趕來之前，戳破被困住的對手！"),
        ("th", "วางฟองน้ำแล้วถอยออกมาดูมันแตก จัดการคู่ต่อสู้ที่ติดอยู่ก่อนที่เพื่อนของเขาจะมาช่วย!"),
    ];

    /// <summary>Shows a text in nine languages, each on a card. The title has a rim, a gradient and a shadow.</summary>
    [LabScene("Engine/Text")]
    private static void Text(Host host)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Color.Parse("#9ADFF2");
        // With a height of 720, one unit is one pixel in a picture 720 pixels high, so font sizes
        // and positions here can be read as pixels.
        camera.Height = 720;
        var title = TextStyle.Default with
        {
            Size = 64, Weight = FontWeight.Bold, Color = Color.Parse("#FFF6B0"), LowerColor = Color.Parse("#FF8A3D"), Stroke = 1,
            Outline = 5, OutlineColor = Color.Parse("#4A2C82"), Shadow = new Vector2(0, -6), ShadowColor = Color.Parse("#2B235080"),
        };
        Write("Nine languages", title, 0, 300, TextAlign.Center);

        var panel = new Sprite(Pictures.Panel(96, "#FFF6E5", "#5B4BC4")) { PixelsPerUnit = 2, Border = new Border(32, 32, 32, 32) };
        var body = TextStyle.Default with { Size = 19, Weight = FontWeight.Medium, Color = Color.Parse("#2B2350") };
        for (var i = 0; i < Languages.Length; i++)
        {
            // The division i / 3 is a whole number, so it gives the row. Card 5 has column 5 % 3 -
            // 1 = 1 and row 1, which places it at 310, -5.
            var (x, y) = ((i % 3 - 1) * 310f, 160 - i / 3 * 165f);
            var card = new SceneObject("Card").Add<SpriteRenderer>();
            // The cards lie at z 1, behind the texts, which Write puts at z 0.
            card.Transform.Position = new Vector3(x, y, 1);
            card.Sprite = panel;
            card.Size = new Vector2(296, 150);
            // Simplified and traditional Chinese share many characters but draw some differently,
            // so the language has to be known before the glyphs are chosen.
            Fonts.Speak(Languages[i].Language, Languages[i].Language == "zh-Hans" ? "kSimplifiedChinese" : "");
            var text = Write($"<b><color=#FF5C8A>{Languages[i].Language}</color></b>  {Languages[i].Text}", body, x - 128, y + 58, TextAlign.TopLeft);
            // The text starts 128 left of the card's centre, so a width of 256 leaves 20 units
            // free on both sides of the 296-wide card.
            text.Width = 256;
            // The value isn't needed. Reading it makes the layout happen now, while this card's
            // language is current, and it must come after Width because the width decides the line
            // breaks.
            _ = text.Size;
        }
        var small = body with { Size = 12.5f, Weight = FontWeight.Bold, Color = Color.White, Outline = 1.5f, OutlineColor = Color.Parse("#2B2350") };
        Write("12.5 units: Mimo pops Kiko 0123456789", small, -330, -335, TextAlign.Center);
        Write("plain 12 units: The quick brown fox", body with { Size = 12 }, 0, -335, TextAlign.Center);
        // This reuses the title's style, but turns the shadow off and runs the gradient across the
        // text.
        Write("1:42:07", title with { Size = 40, Shadow = default, IsGradientAcross = true, GradientOffset = 0.3f }, 330, -330, TextAlign.Center);

        static TextLayout Write(string text, TextStyle style, float x, float y, TextAlign align)
        {
            var renderer = new SceneObject("Text").Add<TextRenderer>();
            renderer.Transform.Position = new Vector3(x, y, 0);
            (renderer.Layout.Text, renderer.Layout.Style, renderer.Layout.Align) = (text, style, align);
            return renderer.Layout;
        }
    }
}
