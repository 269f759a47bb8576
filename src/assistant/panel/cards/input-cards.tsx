/*
 * Renders the cards in which a run asks the user for words or for a file, both inside the shared
 * waiting frame. Their controls exist only while the entry is pending; afterwards the frame shows
 * the answer that the entry carries. Typed words are kept as a draft under the entry's tool id, so
 * they come back when the card is mounted again, and they reach the run only through the callback
 * from the parent.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Textarea } from "@/kit/inputs/Textarea";
import type { EntryOf } from "../../conversation/log-entry";
import { isSubmitKey } from "../submit-key";
import { useAnswerDraft } from "./answer-drafts";
import { CardActions, WaitingCard } from "./WaitingCard";

interface AnswerBoxProps {
  label: string;
  placeholder: string;
  text: string;
  onChange: (text: string) => void;
  onSend: () => void;
}

export function AnswerBox({ label, placeholder, text, onChange, onSend }: AnswerBoxProps) {
  return (
    <Textarea
      autoResize
      rows={2}
      autoResizeMaxRows={10}
      aria-label={label}
      placeholder={placeholder}
      value={text}
      onChange={({ target }) => onChange(target.value)}
      onKeyDown={(event) => {
        // Other keys go on to the text box as usual. For the submit key the default is stopped, or
        // it would also act on the text.
        if (!isSubmitKey(event)) return;
        event.preventDefault();
        onSend();
      }}
    />
  );
}

export function UserInputCard({
  entry,
  onRespond,
}: {
  entry: EntryOf<"user_input">;
  onRespond: (text: string) => void;
}) {
  const { t } = useTranslation("agent");
  const { status, question, context, answer } = entry;
  const [{ text }, setDraft] = useAnswerDraft(entry.toolId);
  // Trimming happens only here, so the draft keeps its spaces while the user types. A draft of
  // spaces alone goes out as "", the same value that the skip button sends.
  const send = () => onRespond(text.trim());
  return (
    <WaitingCard status={status} title={question} note={context} answer={answer}>
      {status === "pending" && (
        <>
          <AnswerBox
            label={question}
            placeholder={t("log.userInput.placeholder")}
            text={text}
            onChange={(words) => setDraft({ text: words })}
            onSend={send}
          />
          <CardActions>
            <Button size="sm" onClick={send}>
              {t("composer.send")}
            </Button>
            <Button size="sm" variant="tertiary" onClick={() => onRespond("")}>
              {t("log.userInput.skip")}
            </Button>
          </CardActions>
        </>
      )}
    </WaitingCard>
  );
}

interface FileRequestCardProps {
  entry: EntryOf<"file_request">;
  onChoose: () => void;
  onSkip: () => void;
}

/**
 * The title is looked up by the entry's purpose, so a new purpose needs its own text under
 * `log.fileRequest.purposes`. The card keeps no state: choosing and skipping are both left to the
 * parent.
 */
export function FileRequestCard({ entry: { status, purpose, answer }, onChoose, onSkip }: FileRequestCardProps) {
  const { t } = useTranslation("agent", { keyPrefix: "log" });
  return (
    <WaitingCard status={status} title={t(`fileRequest.purposes.${purpose}`)} answer={answer}>
      {status === "pending" && (
        <CardActions>
          <Button size="sm" onClick={onChoose}>
            {t("fileRequest.choose")}
          </Button>
          <Button size="sm" variant="tertiary" onClick={onSkip}>
            {t("userInput.skip")}
          </Button>
        </CardActions>
      )}
    </WaitingCard>
  );
}
