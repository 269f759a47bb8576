// Two ways to a text that is written already: from Orin, and from the show-day messages.
import { useState, type ReactNode } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, record, text } from "@/kernel/api/record";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useReadyText } from "@/kernel/form/useReadyText";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { isComposingKey } from "@/kit/browser/composing";
import { FormControl } from "@/kit/form/FormControl";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { Input } from "@/kit/inputs/Input";
import { toPreviewRequest, type MessageDraft } from "./message-draft";
import { CHANNELS, messagesPath, type ComposeOptions } from "./messages";
import { useMessagingLabels } from "./useMessagingLabels";

/**
 * The shape a draft answer is read into. Texts that come back empty are taken out before they
 * reach the form.
 */
const Drafted = record({ subject: text, body: text, sms: text });

/**
 * All keys are optional, so a source hands over only what it has to offer. Channels come from the
 * show-day messages alone; a draft from Orin never changes them.
 */
type WrittenText = Partial<Pick<MessageDraft, "subject" | "body" | "sms" | "channels">>;

export function DraftTools({ options, isShowDay }: { options: ComposeOptions; isShowDay?: boolean }) {
  // Both sources write through the same put, so they share one undo. It is shown beside the
  // prompt, also when the text came from a show-day message.
  const { put, undo } = useReadyText<WrittenText>();
  return (
    <>
      {isShowDay && <QuickMessages options={options} onChoose={put} />}
      <DraftByOrin onWritten={put} undo={undo} />
    </>
  );
}

interface DraftByOrinProps {
  onWritten: (text: WrittenText) => void;
  undo: ReactNode;
}

function DraftByOrin({ onWritten, undo }: DraftByOrinProps) {
  const { t, errorMessage } = useMessagingLabels();
  const { id: eventId } = useOpenEvent();
  // The form's present values go along with the wish, in the form that toPreviewRequest gives
  // them.
  const { values } = useForm<MessageDraft>();
  const [prompt, setPrompt] = useState("");
  // An answer with an empty subject and "Gate B is closed" as body and sms is passed on as body
  // and sms alone, so a subject that is already typed isn't overwritten with nothing.
  const draft = useWrite({
    write: async (wish: string, attempt) =>
      readAnswer(
        Drafted,
        await apiClient.post(`${messagesPath(eventId)}/draft`, { prompt: wish, ...toPreviewRequest(values) }, attempt),
      ),
    failure: errorMessage,
    // What the draft doesn't bring stays.
    onSuccess: (written) => onWritten(Object.fromEntries(Object.entries(written).filter(([, value]) => value))),
  });
  // Enter gets here even while the button is disabled, so the blank check is repeated. A prompt of
  // spaces starts nothing, and " gate moved " is sent as "gate moved".
  const ask = () => prompt.trim() && draft.start(prompt.trim());
  return (
    <FormControl label={t("compose.askOrin")} htmlFor="message-wish">
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Input
          id="message-wish"
          className="tw:min-w-0 tw:flex-1 tw:basis-60"
          value={prompt}
          placeholder={t("compose.askOrinPlaceholder")}
          onChange={({ target }) => setPrompt(target.value)}
          onKeyDown={(event) => {
            // While an input method is composing, Enter accepts the suggested characters and
            // mustn't start a draft.
            if (event.key !== "Enter" || isComposingKey(event)) return;
            // The input sits inside the message form, where Enter would otherwise submit the whole
            // message for checking.
            event.preventDefault();
            ask();
          }}
        />
        <Button
          variant="tertiary"
          startIcon={<Icon name="sparkle" />}
          disabled={!prompt.trim()}
          isLoading={draft.isPending}
          onClick={ask}
        >
          {t("compose.askOrinButton")}
        </Button>
        {undo}
      </div>
    </FormControl>
  );
}

/**
 * Each key needs a name, subject, body and sms under "templates" in the translations, so a new key
 * has to come with those four texts.
 */
const TEMPLATES = ["weather_hold", "gate_change", "set_time_change", "running_late", "all_clear"];

interface QuickMessagesProps {
  options: ComposeOptions;
  onChoose: (text: WrittenText) => void;
}

function QuickMessages({ options, onChoose }: QuickMessagesProps) {
  const { t } = useMessagingLabels();
  // Replaces the chosen channels as well as the three texts. With email and sms both available,
  // both are switched on, whatever was ticked before; a channel that isn't available is left out.
  const take = (key: string) =>
    onChoose({
      subject: t(`templates.${key}.subject`),
      body: t(`templates.${key}.body`),
      sms: t(`templates.${key}.sms`),
      // Nobody who is out on the site reads emails.
      channels: CHANNELS.filter((channel) => options.channels[channel].available),
    });
  return (
    <FormControl label={t("compose.templates")}>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {TEMPLATES.map((key) => (
          <Button key={key} size="sm" variant="tertiary" onClick={() => take(key)}>
            {t(`templates.${key}.name`)}
          </Button>
        ))}
      </div>
    </FormControl>
  );
}
