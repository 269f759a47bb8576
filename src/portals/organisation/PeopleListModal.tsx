/*
 * Takes a list of people in two steps: text is pasted or read from a file, and the people found in
 * it are then checked and added. One draft holds both steps, and whether it has people decides
 * which step is drawn. Reading sets aside those who are already in the group; adding closes the
 * dialog when everyone is in, or starts the check again with those who were left over. The draft
 * is kept under the group's id, request keys included, so that people sent twice can be
 * recognised.
 */
import { useState } from "react";
import { isPassingFailure } from "@/kernel/api/failures";
import { newRequestKey } from "@/kernel/api/request-key";
import { readSheetRows } from "@/kernel/imports/sheet-rows";
import { useKeptDraft } from "@/kernel/session/useKeptDraft";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { FileUploader } from "@/kit/files/FileUploader";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { Textarea } from "@/kit/inputs/Textarea";
import { Callout } from "@/kit/status/Callout";
import { comma } from "@/kit/values/sentences";
import { partListed } from "@/people/part-listed";
import { useOrganisationLabels } from "@/people/useOrganisationLabels";
import { detailsOf, type NewPerson, type PeopleGroup } from "./people";
import { useOrganisationPeopleActions, type SentPerson } from "./useOrganisationPeopleActions";

interface PeopleListModalProps {
  /** Leave it out where the dialog is drawn only while it is open. */
  isOpen?: boolean;
  token: string;
  group: PeopleGroup;
  onClose: () => void;
}

/**
 * Without people the text is being written; with them, even an empty list, they are being checked.
 */
interface ListDraft {
  text: string;
  /** Those who were read in it. With their keys, they count once also when they are sent again after a reload. */
  people?: SentPerson[];
  /** No answer came: sent again as they are, they count once, but not with a name corrected. */
  mayBeAdded?: boolean;
}

const EMPTY: ListDraft = { text: "" };
/**
 * A key must stay with its person for as long as the same entry may be sent again, so keys are
 * made when people enter the draft and not when they are sent.
 */
const withKeys = (people: NewPerson[]): SentPerson[] =>
  people.map((person) => ({ ...person, requestKey: newRequestKey() }));

/** A sheet's rows as lines, in which nothing but a tab parts the cells. */
async function linesOf(file: File): Promise<string> {
  const rows = await readSheetRows(file);
  // Tabs and line breaks inside a cell would look like new cells or new people, so each run of
  // white space becomes one space. The cells "Liv\nAasen" and "Crew" give "Liv Aasen", a tab, and
  // "Crew".
  return rows.map((cells) => cells.map((cell) => cell.replaceAll(/\s+/g, " ")).join("\t")).join("\n");
}

/** Reads a pasted or uploaded list of people, and adds them once they are checked. Those who are refused stay in it. */
export function PeopleListModal({ token, group, onClose }: PeopleListModalProps) {
  const { t } = useOrganisationLabels();
  const { readList, addPeople, isAdding } = useOrganisationPeopleActions(token);
  // This state lasts only while the dialog is drawn, and laterDialog stops drawing it when it
  // closes. What should outlast that goes through useKeptDraft.
  const [draft, setDraft] = useState(EMPTY);
  const { text, people, mayBeAdded } = draft;
  // Merges into the newest draft and not the one from this drawing, because it is also called
  // after waiting, when the text may have been set since.
  const change = (changes: Partial<ListDraft>) => setDraft((now) => ({ ...now, ...changes }));
  // The text alone makes the draft worth keeping, as people are only ever found in a text.
  // Restoring puts back the whole draft, so a reload during the check returns to the check with
  // the same keys.
  useKeptDraft(
    `people-list/${group.groupId}`,
    { values: draft, initialValues: EMPTY, dirty: !!text },
    { restore: ({ values }) => setDraft(values) },
  );
  const [problem, setProblem] = useState<string>();
  const count = people?.length ?? 0;
  // Going back would drop the people and their keys. Once they may have been added, reading the
  // text again would give them new keys and they could count twice, so the button then closes the
  // dialog instead.
  const canGoBack = people && !mayBeAdded;
  // Given to the promises started by clicks, which nobody awaits: a failure would otherwise be
  // reported as an unhandled rejection.
  const ignore = () => {};

  async function read(written: string) {
    const found = await readList(written);
    // People are compared with the group by name and email.
    const { fresh, known } = partListed<NewPerson>(found, group.people, ({ personName, email }) => ({
      name: personName,
      email,
    }));
    const names = known.map(({ personName }) => personName).join(comma());
    // If three are read and one is already listed, the notice names that one and the other two go
    // on to the check. If all three are listed, the notice shows and the text stays as it was. An
    // empty result says that nobody was found, and a good one clears the last notice.
    setProblem(names ? t("common:alreadyListed", { names }) : found.length ? undefined : t("page.list.nobody"));
    if (fresh.length) change({ people: withKeys(fresh) });
  }

  async function take(file: File) {
    // A file that can't be read and one without any content end alike, in the notice below, and
    // the text written so far is left alone.
    const lines = await linesOf(file).catch(() => "");
    if (!lines) return setProblem(t("page.list.unreadable", { name: file.name }));
    change({ text: lines });
    // The lines are passed on directly, since the text of this drawing is still the one from
    // before the file.
    await read(lines);
  }

  // Only the check step has the button for this, so people is set here.
  async function add() {
    const left = await addPeople(group, people!).catch((failure: unknown) => {
      // Noted before the failure is passed on: after a passing failure the people may or may not
      // have been added, and the draft has to stay as it was sent. Any other failure sets this to
      // false, and the visitor can go back and correct the text.
      change({ mayBeAdded: isPassingFailure(failure) });
      throw failure;
    });
    if (!left.length) return onClose();
    // Those who were added aren't read once more.
    const lines = left.map(({ personName, ...details }) => [personName, detailsOf(details, "\t")].join("\t"));
    // The draft is replaced whole, not merged, which also drops mayBeAdded: these people were
    // answered for, so going back is possible again. They get new keys, as they will be sent as
    // new requests, and the text now holds just them.
    setDraft({ text: lines.join("\n"), people: withKeys(left) });
  }

  return (
    <BaseModal
      isOpen
      title={t("page.people.addList")}
      shouldCloseOnOverlayClick={!text}
      shouldCloseOnEsc={!text}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={canGoBack ? () => change({ people: undefined }) : onClose}>
            {t(canGoBack ? "page.list.back" : "actions.cancel")}
          </Button>
          {people ? (
            <Button disabled={!count} data-confirms isLoading={isAdding} onClick={() => void add().catch(ignore)}>
              {t("page.list.add", { count })}
            </Button>
          ) : (
            <Button
              disabled={!text.trim()}
              isLoading={readList.isPending}
              onClick={() => void read(text).catch(ignore)}
            >
              {t("page.list.read")}
            </Button>
          )}
        </>
      }
    >
      {people ? (
        <div className="tw:flex tw:flex-col tw:gap-3">
          <p>{t("page.list.check")}</p>
          <RecordList>
            {people.map((person, place) => (
              <RecordRow key={place} title={person.personName} notes={detailsOf(person)}>
                <Button
                  size="icon"
                  variant="transparent"
                  aria-label={t("page.list.leaveOut", { name: person.personName })}
                  onClick={() => change({ people: people.toSpliced(place, 1) })}
                >
                  <Icon name="cross" size={16} />
                </Button>
              </RecordRow>
            ))}
          </RecordList>
        </div>
      ) : (
        <div className="tw:flex tw:flex-col tw:gap-4">
          <FormControl label={t("page.list.label")} hint={t("page.list.hint")} htmlFor="organisation-people">
            <Textarea
              id="organisation-people"
              rows={8}
              value={text}
              onChange={({ target }) => change({ text: target.value })}
            />
          </FormControl>
          <FileUploader
            accept=".csv,.xlsx,.txt"
            filetype="archive"
            title={t("page.list.upload")}
            subLabel={t("page.list.uploadHint")}
            busy={readList.isPending}
            onFileSelect={(file) => void take(file).catch(ignore)}
          />
        </div>
      )}
      {problem && (
        <Callout iconName="warning" role="alert" className="tw:mt-4">
          {problem}
        </Callout>
      )}
    </BaseModal>
  );
}
