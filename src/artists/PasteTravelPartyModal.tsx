/*
 * Turns a pasted text into people in two steps within one dialog. `onRead` makes people of the
 * text, `partListed` sets those already in the party apart, and `read` holds the outcome: while it
 * is set, the dialog shows the result, otherwise the text box. Only the new people go to `onAdd`,
 * together with the draft's request key.
 */
import { useState } from "react";
import { newRequestKey } from "@/kernel/api/request-key";
import { useKeptDraft } from "@/kernel/session/useKeptDraft";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList } from "@/kit/display/RecordList";
import { FormControl } from "@/kit/form/FormControl";
import { Textarea } from "@/kit/inputs/Textarea";
import { Callout } from "@/kit/status/Callout";
import { comma } from "@/kit/values/sentences";
import { partListed } from "@/people/part-listed";
import type { PartyAddition, ReadPerson } from "./advancing";
import { PersonRow } from "./acts/PersonRow";
import { useAdvancePlanLabels } from "./useAdvancePlanLabels";

interface PasteTravelPartyModalProps {
  isOpen: boolean;
  isReading: boolean;
  isSaving: boolean;
  /** Who is in the party already. */
  listed: ReadPerson[];
  onClose: () => void;
  /** Reads the people in a text. The caller tells of its failures, as of those of `onAdd`. */
  onRead: (text: string) => Promise<ReadPerson[]>;
  onAdd: (addition: PartyAddition) => Promise<unknown>;
}

/** Reads a pasted list of people, and adds them once they are checked. */
export function PasteTravelPartyModal({ isOpen, ...props }: PasteTravelPartyModalProps) {
  // `OpenModal` is mounted only while the dialog is open, so closing it drops its state, and the
  // next opening starts without an old result.
  return isOpen ? <OpenModal {...props} /> : null;
}

function OpenModal({
  isReading,
  isSaving,
  listed,
  onClose,
  onRead,
  onAdd,
}: Omit<PasteTravelPartyModalProps, "isOpen">) {
  const { t } = useAdvancePlanLabels();
  // One key for the dialog: who is corrected after a lost answer isn't added twice, also after a reload.
  const [empty] = useState(() => ({ text: "", requestKey: newRequestKey() }));
  // Text and key live in one object, so that they are kept and restored together. Typing must
  // spread the old draft, or the key would be lost.
  const [draft, setDraft] = useState(empty);
  const { text, requestKey } = draft;
  // The address as it was at the opening: the place of the kept draft doesn't move if the address
  // changes meanwhile.
  const [page] = useState(location.href);
  // The text alone makes the draft worth keeping. Restoring replaces the new key with the kept
  // one.
  useKeptDraft(
    `travel-party:${page}`,
    { values: draft, initialValues: empty, dirty: !!text },
    { restore: ({ values }) => setDraft(values) },
  );
  // Unset until a text has been read. Going back to edit clears it, while the text stays in
  // `draft`.
  const [read, setRead] = useState<ReturnType<typeof partListed<ReadPerson>>>();
  const found = read?.fresh;
  const known = read?.known.map(({ name }) => name).join(comma());
  // Also 0 before anything is read, hence the checks of `found` beside it. If three people are
  // read and two are listed already, it is 1, and the notice names the other two.
  const count = found?.length ?? 0;
  // After a failure the dialog stays as it is, with its text and people, ready for another try.
  const ignore = () => {};
  return (
    <BaseModal
      isOpen
      title={t("party.paste.title")}
      shouldCloseOnOverlayClick={!text}
      shouldCloseOnEsc={!text}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.cancel")}
          </Button>
          {found ? (
            <>
              <Button variant="tertiary" onClick={() => setRead(undefined)}>
                {t("party.paste.edit")}
              </Button>
              <Button
                disabled={!count}
                isLoading={isSaving}
                data-confirms
                onClick={() => void onAdd({ people: found, requestKey }).then(onClose, ignore)}
              >
                {t("party.paste.add", { count })}
              </Button>
            </>
          ) : (
            <Button
              disabled={!text.trim()}
              isLoading={isReading}
              onClick={() =>
                void onRead(text).then((people) => setRead(partListed(people, listed, (each) => each)), ignore)
              }
            >
              {t("party.paste.read")}
            </Button>
          )}
        </>
      }
    >
      {!found && (
        <FormControl label={t("party.paste.label")} hint={t("party.paste.hint")} htmlFor="advance-party-paste">
          <Textarea
            id="advance-party-paste"
            rows={8}
            value={text}
            onChange={({ target }) => setDraft({ ...draft, text: target.value })}
          />
        </FormControl>
      )}
      {found && !count && !known && <Callout iconName="warning">{t("party.paste.nobody")}</Callout>}
      {found && count > 0 && (
        <>
          <p className="tw:mt-0 tw:mb-3">{t("party.paste.found", { count })}</p>
          <RecordList>
            {found.map((person, place) => (
              <PersonRow key={place} person={person} />
            ))}
          </RecordList>
        </>
      )}
      {known && (
        <Callout iconName="warning" className="tw:mt-4">
          {t("common:alreadyListed", { names: known })}
        </Callout>
      )}
    </BaseModal>
  );
}
