/*
 * Lets the user tick who gets a pack and sends it to them. The outer dialog reads the people and
 * shows loading, failure or an empty list itself; the form is mounted only once there is somebody
 * to list. From then on the form holds the ticks and a snapshot of the people as last seen. Before
 * each sending it compares the links of those ticked with that snapshot, and sends only if they
 * are the same. The new sending's id then goes to the caller.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { isVersionConflict } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Field } from "@/kit/form/Field";
import { TextAreaField } from "@/kit/form/fields";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { searchFor } from "@/kit/values/typed-search";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useDocumentPackLabels } from "../useDocumentPackLabels";
import { MOST_PEOPLE } from "./pack-rules";
import { packPeopleQuery, type DocumentPack, type PackPerson } from "./packs";
import { useDocumentPackMutations } from "./useDocumentPackMutations";

interface SendPackDialogProps {
  pack: DocumentPack;
  /** Those to whom it goes once more. */
  ticked?: string[];
  /**
   * Called with the id of the sending, after the request has succeeded. A failed check or request
   * never gets here.
   */
  onStarted: (sendId: string) => void;
  onClose: () => void;
}

/** The list stays quick where an event has hundreds of people. */
const MOST_LISTED = 100;

export function SendPackDialog(props: SendPackDialogProps) {
  const { t } = useDocumentPackLabels();
  const people = useQuery(packPeopleQuery(useWorkspace().eventId, props.pack.id));
  // The form takes its first ticks and its snapshot from `people` when it mounts, so it must not
  // be drawn with an empty list. That is also why the `LoadState` below has nothing to draw for
  // loaded rows.
  if (people.data?.length) return <SendForm {...props} people={people.data} />;
  return (
    <BaseModal
      isOpen
      title={t("send.title", { name: props.pack.name })}
      onClose={props.onClose}
      actions={<Button onClick={props.onClose}>{t("actions.close")}</Button>}
    >
      <LoadState of={people} empty={<EmptyState title={t(`send.nobody.${props.pack.audience}`)} />}>
        {() => null}
      </LoadState>
    </BaseModal>
  );
}

/**
 * With `ticked`, exactly those people start ticked, with or without a link: `includes` gives false
 * for the others, and `??` replaces only undefined. Without it, those who have no link start
 * ticked. Either way people without an email are left out, and the first `MOST_PEOPLE` are kept.
 */
function SendForm({ pack, people, ticked, onStarted, onClose }: SendPackDialogProps & { people: PackPerson[] }) {
  const { t } = useDocumentPackLabels();
  const { eventId } = useWorkspace();
  const { send } = useDocumentPackMutations(eventId);
  // An empty email counts as none, just like null.
  const reachable = people.filter(({ email }) => email);
  const unreachable = people.length - reachable.length;
  // Whoever has a working link isn't written to twice by accident. What was ticked stays when the links are read again.
  const [initialValues] = useState(() => ({
    recipients: reachable
      .filter(({ ref, link }) => ticked?.includes(ref) ?? !link)
      .slice(0, MOST_PEOPLE)
      .map(({ ref }) => ref),
    message: "",
  }));
  /** As the user ticked them: the list follows what colleagues send, and the ticks don't. */
  const [seen, setSeen] = useState(people);

  // Refuses the sending when somebody ticked has gained or lost a link since the user last saw the
  // list. If eight are ticked without links and a colleague sends to crew-3 and crew-4, the
  // comparison is between [] and ["crew-3", "crew-4"], and it fails. The user can then look at the
  // new notes and submit again.
  async function checkLinks(recipients: string[]) {
    const query = packPeopleQuery(eventId, pack.id);
    // Only whether a ticked person has a link counts. A changed name, an opened link or news of
    // somebody who isn't ticked doesn't hold up the sending.
    const linked = (now: PackPerson[]) => now.flatMap(({ ref, link }) => (link && recipients.includes(ref) ? ref : []));
    await checkUnchanged(query, seen, (now) => [linked(now)]).catch((failure: unknown) => {
      // After a conflict the snapshot moves on to the list now in the cache. Without this, every
      // further attempt would be compared with the old list and fail again. Other failures leave
      // the snapshot alone.
      if (isVersionConflict(failure)) setSeen(queryClient.getQueryData(query.queryKey) ?? seen);
      // Thrown on in every case, since the submit handler must not go on to `send`.
      throw failure;
    });
  }

  return (
    <FormDialog
      size="lg"
      title={t("send.title", { name: pack.name })}
      submitLabel={({ recipients }) => t("send.submit", { count: recipients.length })}
      draftName={false}
      initialValues={initialValues}
      onSubmit={async (values) => {
        // Must be awaited before `send`, as it is the throw in here that stops the request.
        await checkLinks(values.recipients);
        onStarted((await send({ packId: pack.id, ...values })).id);
      }}
      onClose={onClose}
    >
      <p>{t("send.howItWorks", { days: pack.linkDays })}</p>
      {unreachable > 0 && <Callout>{t("send.noEmailHelp", { count: unreachable })}</Callout>}
      <Field<string[]>
        name="recipients"
        required={t("send.nobodyTicked")}
        check={(chosen) => chosen.length > MOST_PEOPLE && t("send.overLimit", { max: MOST_PEOPLE })}
      >
        {({ value, set }) => <PeopleToTick people={people} chosen={value ?? []} onChange={set} />}
      </Field>
      <TextAreaField name="message" label={t("send.message")} placeholder={t("send.messagePlaceholder")} />
    </FormDialog>
  );
}

interface PeopleToTickProps {
  people: PackPerson[];
  chosen: string[];
  onChange: (refs: string[]) => void;
}

/**
 * Draws the ticks but doesn't hold them: `chosen` belongs to the form, and each change hands back
 * the whole new list. Only the search text lives here.
 */
function PeopleToTick({ people, chosen, onChange }: PeopleToTickProps) {
  const { t } = useDocumentPackLabels();
  const [search, setSearch] = useState("");
  const isTicked = new Set(chosen);
  // "Everyone" works on this list, so it also ticks people whom the search hides or who come after
  // the first 100 rows. With 250 reachable people it ticks 250, and the field's own check then
  // refuses more than `MOST_PEOPLE`.
  const reachable = people.filter(({ email }) => email);
  const isFound = searchFor(search);
  // The search narrows only what is listed. Ticks of people it hides stay in `chosen` and are
  // still counted.
  const found = people.filter(({ name }) => isFound(name));
  // Takes the ref out before adding it, so it can't be in the list twice. From ["a", "b"], ticking
  // "a" gives ["b", "a"].
  const tick = (ref: string, isOn: boolean) =>
    onChange([...chosen.filter((each) => each !== ref), ...(isOn ? [ref] : [])]);
  // A missing email goes before any link, because it explains why the box is disabled. With an
  // email and no link there is no note.
  const noteOf = ({ email, link }: PackPerson) =>
    !email ? t("send.noEmail") : link && t(link.openedAt ? "send.hasOpened" : "send.hasLink");

  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {people.length > 10 && (
        <SearchInput
          aria-label={t("send.search")}
          placeholder={t("send.searchPlaceholder")}
          value={search}
          onChange={setSearch}
        />
      )}
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
        <TwCheckbox
          label={t("send.everyone", { count: reachable.length })}
          checked={reachable.length > 0 && reachable.every(({ ref }) => isTicked.has(ref))}
          disabled={!reachable.length}
          onChange={({ target }) => onChange(target.checked ? reachable.map(({ ref }) => ref) : [])}
        />
        <span aria-live="polite" className="tw:text-sm tw:text-ink-soft">
          {t("send.chosen", { count: chosen.length, total: people.length })}
        </span>
      </div>
      {!found.length && <p className="tw:text-ink-soft">{t("send.noMatch")}</p>}
      <ul className="tw:max-h-80 tw:divide-y tw:divide-line tw:overflow-y-auto">
        {found.slice(0, MOST_LISTED).map((person) => (
          <li key={person.ref} className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2 tw:py-2">
            <TwCheckbox
              label={person.name}
              checked={isTicked.has(person.ref)}
              disabled={!person.email}
              onChange={({ target }) => tick(person.ref, target.checked)}
            />
            <span className="tw:text-sm tw:text-ink-soft">{noteOf(person)}</span>
          </li>
        ))}
      </ul>
      {found.length > MOST_LISTED && (
        <p className="tw:text-sm tw:text-ink-soft">{t("send.more", { max: MOST_LISTED })}</p>
      )}
    </div>
  );
}
