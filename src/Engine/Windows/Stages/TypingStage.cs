/*
 * Plays a scripted user who types into the fields while the window runs. Fill connects the fields
 * to a text that shows what was submitted, then adds a Typist and starts its routine. The routine
 * sends keys, text and compositions through a Hand, and whichever field has the focus receives
 * them, so the order of the steps decides what goes where.
 */
using Orrin.Engine.Input;
using Orrin.Engine.Platform;

namespace Orrin.Engine.Windows.Stages;

/// <summary>Fields that are filled in automatically, some of them in Chinese through an input method.</summary>
public sealed class TypingStage : WindowStage
{
    protected override void Fill(Node window)
    {
        var said = window.Find("Frame/Fields/Said")!.GetComponent<Text>()!;
        // Passwords are left out, so that their text is never shown.
        foreach (var child in window.Find("Frame/Fields")!.Children)
            if (child.GetComponent<InputField>() is { Kind: not FieldKind.Password } field)
                field.Submitted.Add(text => said.Content = $"{child.Name}: {Text.Escape(text)}");
        var typist = window.AddComponent<Typist>();
        typist.StartRoutine(typist.Write(window.Find("Frame/Fields")!));
    }

    private sealed class Typist : Component
    {
        private const double KeySeconds = 0.03;

        public IEnumerator<Wait?> Write(Node fields)
        {
            var hand = new Hand(World);
            yield return null;
            fields.Find("Name")!.GetComponent<InputField>()!.Focus();
            foreach (var wait in Compose(hand, "li bai", "李白"))
                yield return wait;
            hand.PressKey(Key.Tab);
            hand.Type("23");
            hand.PressKey(Key.Tab);
            foreach (var wait in Compose(hand, "jiang hu", "江湖"))
                yield return wait;
            // No Tab comes before this word, so it follows the previous one in the same field.
            foreach (var wait in Compose(hand, "ye yu", "夜雨"))
                yield return wait;
            // This composition is left open, so that the stage ends with unfinished input on view.
            hand.Compose("shi nian d");
        }

        /// <summary>
        /// Runs only while it is enumerated, so the caller has to pass on each wait.
        /// </summary>
        private static IEnumerable<Wait?> Compose(Hand hand, string letters, string word)
        {
            for (int i = 1; i <= letters.Length; i++)
            {
                hand.Compose(letters[..i]);
                yield return Wait.Seconds(KeySeconds);
            }

            // The composition ends before the finished word is typed in its place.
            hand.Compose("");
            hand.Type(word);
        }
    }
}
