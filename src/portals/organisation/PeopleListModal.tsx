import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { FileUploader } from "@/kit/files/FileUploader";
import { FormControl } from "@/kit/form/FormControl";
import { Icon } from "@/kit/icons/Icon";
import { Textarea } from "@/kit/inputs/Textarea";
import { Callout } from "@/kit/status/Callout";
import { useOrganisationLabels } from "@/people/useOrganisationLabels";
import { detailsOf, type NewPerson, type PeopleGroup } from "./people";
import { useOrganisationPeopleActions } from "./useOrganisationPeopleActions";

interface PeopleListModalProps {
  /** Leave it out where the dialog is drawn only while it is open. */
  isOpen?: boolean;
  token: string;
  group: PeopleGroup;
  onClose: () => void;
}

/** A sheet's rows as lines, in which nothing but a tab parts the cells. */
async function linesOf(file: File): Promise<string> {
  const { readSheetRows } = await import("@/kernel/imports/sheet-rows");
  const rows = await readSheetRows(file);
  return rows.map((cells) => cells.map((cell) => cell.replaceAll(/\s+/g, " ")).join("\t")).join("\n");
}

/** Reads a pasted or uploaded list of people, and adds them once they are checked. Those who are refused stay in it. */
export function PeopleListModal({ token, group, onClose }: PeopleListModalProps) {
  const { t } = useOrganisationLabels();
  const { readList, addPeople, isAdding } = useOrganisationPeopleActions(token);
  const [text, setText] = useState("");
  const [people, setPeople] = useState<NewPerson[]>();
  const [problem, setProblem] = useState<string>();
  const count = people?.length ?? 0;
  const ignore = () => {};

  async function read(written: string) {
    const found = await readList(written);
    setProblem(found.length ? undefined : t("page.list.nobody"));
    if (found.length) setPeople(found);
  }

  async function take(file: File) {
    const lines = await linesOf(file).catch(() => "");
    if (!lines) return setProblem(t("page.list.unreadable", { name: file.name }));
    setText(lines);
    await read(lines);
  }

  async function add() {
    const left = await addPeople(group, people!);
    if (!left.length) return onClose();
    setPeople(left);
    // Those who were added aren't read once more.
    setText(left.map(({ personName, ...details }) => [personName, detailsOf(details, "\t")].join("\t")).join("\n"));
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
          <Button variant="tertiary" onClick={people ? () => setPeople(undefined) : onClose}>
            {t(people ? "page.list.back" : "actions.cancel")}
          </Button>
          {people ? (
            <Button disabled={!count} isLoading={isAdding} onClick={() => void add().catch(ignore)}>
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
                  onClick={() => setPeople(people.toSpliced(place, 1))}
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
            <Textarea id="organisation-people" rows={8} value={text} onChange={({ target }) => setText(target.value)} />
          </FormControl>
          <FileUploader
            accept=".csv,.xlsx,.txt"
            filetype="archive"
            title={t("page.list.upload")}
            subLabel={t("page.list.uploadHint")}
            busy={readList.isPending}
            onFileSelect={(file) => void take(file).catch(ignore)}
          />
          {problem && (
            <Callout iconName="warning" role="alert">
              {problem}
            </Callout>
          )}
        </div>
      )}
    </BaseModal>
  );
}
