/*
 * Edits or shows what the public reads of one line-up entry. The editor turns the entry into form
 * values, checks them, and sends only the changed fields along with the version they were based
 * on. Inside its form, `BioDraft` waits for a draft, offers it or asks for one, by the entry's
 * draft status. The entry holds moments while the form holds clock times in `timezone`, so the
 * conversions there and back have to use the same zone.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { queryClient } from "@/kernel/cache/query-client";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useReadyText } from "@/kernel/form/useReadyText";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { FieldRow } from "@/kit/form/Field";
import { DateField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { FormControl } from "@/kit/form/FormControl";
import { TextField } from "@/kit/form/TextField";
import { Input } from "@/kit/inputs/Input";
import { Callout } from "@/kit/status/Callout";
import { completeAddress, readWebAddress, toWebAddress } from "@/kit/values/web-address";
import { fromZonedInputValue, isToCome, toZonedInputValue } from "../event-clock";
import { LINK_KINDS, LineupEntry, lineupQuery } from "./lineup";
import { useLineupMutations } from "./useLineupMutations";

interface EditorProps {
  eventId: string;
  /** As it now is: the form follows it. */
  entry: LineupEntry;
  timezone: string;
  onClose: () => void;
}

/** What the public reads of an act or a session, and from when on. */
export function LineupEntryEditor({ eventId, entry, timezone, onClose }: EditorProps) {
  const { t } = useTranslation("eventLineup");
  const { updateEntry } = useLineupMutations(eventId);
  // A session gets no links and no drafted biography in this form, only the fields that it shares
  // with an act.
  const isSession = entry.subjectKind === "session";

  // The one way from an entry to form values, used for the first values, for a copy that the
  // dialog hands over and for a fresh load, so that all three compare field by field. Each kind of
  // link gets a text, empty if there is none, so that its field has a value from the start.
  // `version` comes along without a field of its own.
  const valuesOf = ({ isHeadline, announceAt, bio, links, version }: LineupEntry) => ({
    isHeadline,
    announceAt: toZonedInputValue(announceAt, timezone),
    bio,
    links: Object.fromEntries(LINK_KINDS.map((kind) => [kind, links[kind] ?? ""])),
    version,
  });

  // Only a new moment has to lie ahead. An entry that was announced last week keeps its moment,
  // and its biography can still be changed.
  function check({ announceAt }: ReturnType<typeof valuesOf>) {
    // Compared as clock text, with the stored moment put through the same conversion that filled
    // the form, so an untouched field is equal to it.
    const isNew = announceAt !== toZonedInputValue(entry.announceAt, timezone);
    const isPast = !!announceAt && isNew && !isToCome(fromZonedInputValue(announceAt, timezone));
    return { announceAt: isPast ? t("announce.past") : undefined };
  }

  return (
    <FormDialog
      size="lg"
      title={entry.name}
      draftPlace={`line-up/${eventId}/${entry.key}`}
      initialValues={valuesOf(entry)}
      valuesOf={(copy) => valuesOf(parse(LineupEntry, copy))}
      // It has no version before something was decided about it.
      now={async () => {
        // With `staleTime: 0` the query goes to the server even if the cached line-up still counts
        // as fresh; an old copy would hide what a colleague has saved.
        const { entries } = await queryClient.fetchQuery({ ...lineupQuery(eventId), staleTime: 0 });
        // Looked up by `key`, as the order may have changed. If the entry has left the line-up,
        // the result is undefined.
        const current = entries.find(({ key }) => key === entry.key);
        return current && valuesOf(current);
      }}
      validate={check}
      onSubmit={({ version, ...values }, { changes }) => {
        // Kinds that this form doesn't know stay.
        const links = Object.entries({ ...entry.links, ...values.links }).flatMap(([kind, address]) =>
          address.trim() ? [[kind, completeAddress(address)]] : [],
        );
        // A field that wasn't changed is left out, not sent with its old value, which could undo
        // somebody else's edit. Spreading `false` adds no key. Links are the exception and go as
        // one set: changing a single one sends them all, without those that were emptied.
        const input = {
          ...("isHeadline" in changes && { isHeadline: values.isHeadline }),
          ...("announceAt" in changes && { announceAt: fromZonedInputValue(values.announceAt, timezone) }),
          ...("bio" in changes && { bio: values.bio.trim() }),
          ...("links" in changes && { links: Object.fromEntries(links) }),
        };
        // The version is the one from the form's values, not `entry.version`: the entry follows
        // the latest state, while the person may have been editing an earlier one.
        return updateEntry({ entry, input, version });
      }}
      onClose={onClose}
    >
      <ToggleField name="isHeadline" label={t("profile.headliner")} />
      <DateField withTime name="announceAt" label={t("announce.when", { timezone })} hint={t("profile.announceHint")} />
      {!isSession && <BioDraft eventId={eventId} entry={entry} />}
      <TextAreaField name="bio" label={t("profile.bio")} rows={5} />
      {!isSession && (
        <FieldRow>
          {LINK_KINDS.map((kind) => (
            <TextField
              key={kind}
              name={`links.${kind}`}
              label={t(`links.${kind}`)}
              type="url"
              placeholder={t(`links.placeholder.${kind}`)}
              check={(address) => !!address.trim() && !readWebAddress(address) && t("links.unsafe")}
            />
          ))}
        </FieldRow>
      )}
    </FormDialog>
  );
}

/** Orin's draft of the biography: asked for with the address of a page about the act, then taken into the form. */
function BioDraft({ eventId, entry }: Pick<EditorProps, "eventId" | "entry">) {
  const { t } = useTranslation("eventLineup");
  const { draftBio } = useLineupMutations(eventId);
  // `put` only fills the form's `bio` field. Nothing is stored until the form itself is saved.
  const { put, undo } = useReadyText<{ bio: string }>();
  const [typed, setTyped] = useState<string>();
  // Undefined means that nothing was typed yet, so the act's website is suggested. Once the field
  // is emptied it holds an empty text, which `??` keeps, so the suggestion doesn't come back while
  // typing.
  const source = typed ?? entry.links.website ?? "";
  // Undefined or empty for text that can't be read as a web address. The button is off then, which
  // is what the `address!` further down relies on.
  const address = readWebAddress(source);

  // The status comes from the entry and not from the request, so the waiting text is also there
  // when the form is opened again later.
  if (entry.bioDraftStatus === "queued") return <Callout iconName="sparkle">{t("profile.orinWriting")}</Callout>;
  if (entry.bioDraftStatus === "ready")
    return (
      <Callout iconName="sparkle">
        <p className="tw:whitespace-pre-wrap">{entry.bioDraft}</p>
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <Button size="sm" variant="tertiary" onClick={() => put({ bio: entry.bioDraft })}>
            {t("profile.useDraft")}
          </Button>
          {undo}
        </div>
      </Callout>
    );
  // Any status other than `queued` and `ready` leads here. `subjectId` can be sent as the
  // booking's id because the editor leaves this part out for sessions.
  return (
    <FormControl label={t("profile.source")} htmlFor="bio-source" hint={t("profile.sourceHint")}>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Input
          id="bio-source"
          type="url"
          value={source}
          placeholder="https://"
          className="tw:min-w-48 tw:grow"
          onChange={({ target }) => setTyped(target.value)}
        />
        <Button
          variant="tertiary"
          data-confirms
          disabled={!address}
          isLoading={draftBio.isPending}
          onClick={() => draftBio.start({ bookingId: entry.subjectId, sourceUrl: address! })}
        >
          {t("profile.askOrin")}
        </Button>
      </div>
    </FormControl>
  );
}

/** The same for those who may only read it. */
export function LineupEntryView({ entry, timezone, onClose }: Omit<EditorProps, "eventId">) {
  const { t } = useTranslation("eventLineup");
  const format = useFormat();
  // A kind without a usable address is dropped together with its label. The `href` gets what
  // `toWebAddress` returned, not the text as stored, which needn't have passed the check of the
  // form above.
  const links = LINK_KINDS.flatMap((kind) => {
    const address = toWebAddress(entry.links[kind]);
    return address ? [{ kind, address }] : [];
  });
  return (
    <BaseModal isOpen title={entry.name} onClose={onClose}>
      <DefinitionList>
        <DefinitionItem label={t("announce.when", { timezone })}>
          {format.moment(entry.announceAt, { timeZone: timezone })}
        </DefinitionItem>
        <DefinitionItem label={t("profile.bio")}>{entry.bio || t("row.noBio")}</DefinitionItem>
        {links.map(({ kind, address }) => (
          <DefinitionItem key={kind} label={t(`links.${kind}`)}>
            <a href={address} target="_blank" rel="noopener noreferrer">
              {address}
            </a>
          </DefinitionItem>
        ))}
      </DefinitionList>
    </BaseModal>
  );
}
