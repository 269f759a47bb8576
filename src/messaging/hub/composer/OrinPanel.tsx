/*
 * Lets the user brief an assistant, who drafts a text or an email or reworks the email's design,
 * and moves the answer into the message form. A request runs through `useAssistantJob`; when its
 * result arrives, an effect fills it in only if the message is empty or still what she wrote
 * before. Otherwise the result waits behind a button. The `filled` ref carries this memory from
 * draft to draft, so what she puts into the form should go through `fillIn`. A request can also
 * start from the page address.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { isSame } from "@/kernel/form/form-values";
import { useReadyText } from "@/kernel/form/useReadyText";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { useForm } from "@/kit/form/useForm";
import { SelectableTile } from "@/kit/inputs/SelectableTile";
import { Textarea } from "@/kit/inputs/Textarea";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import type { EmailDesignDocument } from "../../design-document";
import { saveDesign } from "../../designer/design-service";
import { messagingPath } from "../messaging-api";
import type { CampaignDraft } from "./campaign-draft";
import { useAssistantJob } from "./useAssistantJob";

/**
 * Shared by the textarea, `focusOrin` and the scrolling below, which find the field by this id in
 * the document.
 */
const BRIEF_ID = "messaging-orin-brief";

/** After the dialog that calls it has handed the focus back. */
export const focusOrin = () => void setTimeout(() => document.getElementById(BRIEF_ID)?.focus(), 300);

/** On a phone her panel lies far below the message. */
const bringIntoView = (selector: string) => document.querySelector(selector)?.scrollIntoView({ block: "nearest" });

export function OrinPanel({ brandId }: { brandId: string }) {
  const { t } = useTranslation("messaging");
  const { values, patch } = useForm<CampaignDraft>();
  const { put, undo } = useReadyText<CampaignDraft>();
  const { channel, purpose, eventId, designDocument } = values;
  const [brief, setBrief] = useState("");
  const { result: answer, askedFor, error, isWorking, run } = useAssistantJob(brandId, t("orin.failed"));
  // What she wrote for a text is no email, and the other way round.
  const result = askedFor === channel ? answer : null;
  // An email that already has a design document gets a "design" task, and anything else a "draft".
  // The button label follows the same test.
  const isDesigning = channel === "email" && !!designDocument;
  const ask = () => run({ task: isDesigning ? "design" : "draft", brief, channel, purpose, eventId });
  // Stores the layout of her answer as a design of the brand, named after the message, and then
  // links the message to it through `designId`. The message's own content isn't touched.
  const keepLook = useWrite({
    write: (layout: EmailDesignDocument, attempt) =>
      saveDesign(brandId, { name: t("designs.orinName", { name: values.name }), designDocument: layout }, attempt),
    refreshes: { path: messagingPath(brandId, "designs") },
    success: ({ name }) => t("designs.orinSaved", { name }),
    onSuccess: ({ id }) => id && patch({ designId: id }),
  });

  /** What she filled in, which gives way to her next draft as long as nobody has changed it. */
  const filled = useRef<Partial<CampaignDraft>>({});
  // A field is open when it is empty or still holds exactly what she last filled in. If she wrote
  // "Doors open at 7" and the user changed the 7 to 8, the subject is no longer open.
  const isOpen = (name: "subject" | "preheader") => !values[name] || values[name] === filled.current[name];
  // What counts as the message when drafts are compared: the text for SMS, the blocks of a
  // designed email, or else the plain body. Subject and preheader are left out, so editing those
  // doesn't make the message itself count as changed.
  const messageIn = (draft: Partial<CampaignDraft>) =>
    channel === "sms" ? draft.smsBody : (draft.designDocument?.blocks ?? draft.body);

  /** With `isWhole` also what stands beside the message in inboxes, where an earlier draft's would contradict it. */
  function take(isWhole = false) {
    if (!result) return;
    const { subjectLines, preheader, body, smsBody, designDocument: design } = result;
    // With no subject lines in the answer, the current subject stands in, so it isn't overwritten
    // with nothing.
    const [first = values.subject] = subjectLines;
    // A subject that is already one of her new lines stays, so picking the second line and then
    // using the draft doesn't jump back to the first. An answer without a design sets
    // `designDocument` to null, because `messageIn` would otherwise go on reading the old blocks
    // instead of the new body.
    const email = {
      ...((isWhole || isOpen("subject")) && {
        subject: subjectLines.includes(values.subject) ? values.subject : first,
      }),
      ...((isWhole || isOpen("preheader")) && { preheader }),
      ...(design ? { designDocument: design } : { body, designDocument: null }),
    };
    const draft = channel === "sms" ? { smsBody } : email;
    fillIn(draft);
  }
  // Merging keeps what was remembered for fields this draft leaves out. The subject tiles come
  // through here too, so a line picked from them counts as hers and gives way to her next draft.
  function fillIn(draft: Partial<CampaignDraft>) {
    put(draft);
    filled.current = { ...filled.current, ...draft };
  }
  // Her draft takes the place of the user's own words only when they say so.
  const takeIfOpen = useEffectEvent(() => {
    // `written` is a string or a list of blocks, and `length` covers the empty case of both. As an
    // effect event it sees the latest form values, including what was typed while she was working.
    const written = messageIn(values);
    if (!result || (written?.length && !isSame(written, messageIn(filled.current)))) return;
    take();
    bringIntoView(`[data-field-name=${channel === "sms" ? "smsBody" : "subject"}]`);
  });
  // Depends on the result alone, so typing doesn't trigger it. Switching the channel away and back
  // turns `result` to null and back again, which runs it once more.
  useEffect(() => takeIfOpen(), [result]);
  // Worked out from the form instead of stored, so editing the message after taking a draft brings
  // the button for using it back.
  const isTaken = !!result && isSame(messageIn(values), messageIn(result));

  const [address, setAddress] = useSearchParams();
  const isAskedByAddress = address.get("assist") === "design";
  const askAtOnce = useEffectEvent(() => {
    // The parameter is cleared first, replacing the history entry, so reloading or going back
    // doesn't ask a second time. The effect then runs again with `false` and does nothing.
    setAddress({}, { replace: true });
    bringIntoView(`#${BRIEF_ID}`);
    ask();
  });
  useEffect(() => {
    if (isAskedByAddress) askAtOnce();
  }, [isAskedByAddress]);

  const layout = result?.layoutDocument;
  return (
    <Card
      title={t("orin.title")}
      contentClassName="tw:flex tw:flex-col tw:gap-3"
      data-walkthrough="messaging-composer-orin"
      aria-busy={isWorking}
    >
      <FormControl label={t("orin.brief")} htmlFor={BRIEF_ID}>
        <Textarea
          id={BRIEF_ID}
          className="tw:scroll-my-36"
          rows={3}
          maxLength={1000}
          placeholder={t("orin.briefPlaceholder")}
          value={brief}
          onChange={({ target }) => setBrief(target.value)}
        />
      </FormControl>
      <Button variant="tertiary" fullWidth isLoading={isWorking} onClick={ask}>
        {t(isDesigning ? "orin.design" : "orin.draft")}
      </Button>
      {error && (
        <Callout role="alert" iconName="error-circle">
          {error}
        </Callout>
      )}
      {result?.smsBody && <p className="tw:rounded-card tw:bg-canvas tw:px-3 tw:py-2 tw:text-sm">{result.smsBody}</p>}
      {result?.subjectLines.map((subject) => (
        <SelectableTile
          key={subject}
          className="tw:px-3 tw:py-2 tw:text-sm"
          selected={values.subject === subject}
          onClick={() => fillIn({ subject })}
        >
          {subject}
        </SelectableTile>
      ))}
      <output className="tw:text-sm tw:text-ink-soft tw:empty:hidden">
        {isWorking && t("orin.working")}
        {isTaken && t("orin.done")}
        {result && !isTaken && (
          <Button variant="tertiary" size="sm" onClick={() => take(true)}>
            {t("orin.use")}
          </Button>
        )}
      </output>
      {result && (
        <div className="tw:flex tw:flex-wrap tw:gap-2 tw:empty:hidden">
          {undo}
          {layout && (
            <Button
              data-confirms
              variant="tertiary"
              size="sm"
              isLoading={keepLook.isPending}
              onClick={() => keepLook.start(layout)}
            >
              {t("orin.useLook")}
            </Button>
          )}
        </div>
      )}
    </Card>
  );
}
