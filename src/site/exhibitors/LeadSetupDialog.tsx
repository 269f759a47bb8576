/*
 * Edits an exhibitor's rating words, tracking link and outside team in one form. `setupOf` turns
 * an exhibitor into form values, both at the start and for the copy that the form hands to
 * `valuesOf`. On submit, `save` compares the new values with the saved ones and sends the
 * difference alone. The words are edited in `RatingsField`, which reaches the same form through
 * `useField`.
 */
import { useQuery } from "@tanstack/react-query";
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField } from "@/kit/form/fields";
import { useField } from "@/kit/form/useForm";
import { trackingLinksQuery } from "@/marketing/tracking-links";
import { organisations } from "@/people/organisations";
import { useCollection } from "@/workspace/useCollection";
import { checkRatings, startingRatings } from "../leads";
import { RatingWordsEditor } from "../RatingWordsEditor";
import { useLeadLabels } from "../useLeadLabels";
import { LeadExhibitor, useLeadActions, type LeadSetup } from "./exhibitor-leads";

interface LeadSetupDialogProps {
  eventId: string;
  exhibitor: LeadExhibitor;
  onClose: () => void;
}

/**
 * The order counts as well: Hot, Warm and Warm, Hot are different lists.
 */
const sameWords = (one: readonly string[], other: readonly string[]) => one.join("\n") === other.join("\n");

/** With what words an exhibitor rates its leads, and which link and outside team are its own. */
export function LeadSetupDialog({ eventId, exhibitor, onClose }: LeadSetupDialogProps) {
  const { t, defaultRatings } = useLeadLabels();
  const { setup } = useLeadActions(eventId, exhibitor.id);
  const { data: links = [] } = useQuery(trackingLinksQuery(eventId));
  const teams = useCollection(organisations).rows.filter(({ archived }) => !archived);
  // A missing link or team takes the value of the "none" option, which `save` turns back into
  // null. An exhibitor without words of its own starts with the usual ones.
  const setupOf = ({ ratings, trackingLink, organisation, version }: LeadExhibitor) => ({
    ratings: startingRatings(ratings, defaultRatings()),
    trackingLinkId: trackingLink?.id ?? "",
    organisationId: organisation?.id ?? "",
    version,
  });
  type Setup = ReturnType<typeof setupOf>;

  /** What is chosen stays on offer, also where it is archived by now or still on its way. */
  const optionsOf = (none: string, all: { id: string; name: string }[], chosen: LeadExhibitor["trackingLink"]) => [
    { value: "", label: none },
    ...(chosen && !all.some(({ id }) => id === chosen.id) ? [chosen, ...all] : all).map(({ id, name }) => ({
      value: id,
      label: name,
    })),
  ];

  async function save({ ratings, trackingLinkId, organisationId }: Setup, saved: Setup): Promise<void> {
    // The cleaned words are compared and sent, so a stray space or a blank entry alone is no
    // change. `problem` is left aside, because the check in `RatingsField` has already refused
    // such words.
    const { words } = checkRatings(ratings);
    // A key is present only if its value differs. Null clears a link or team, while a missing key
    // leaves it alone. Changing one word of three sends all three.
    const changes: Partial<LeadSetup> = {
      ...(!sameWords(words, saved.ratings) && { ratings: words }),
      ...(trackingLinkId !== saved.trackingLinkId && { trackingLinkId: trackingLinkId || null }),
      ...(organisationId !== saved.organisationId && { organisationId: organisationId || null }),
    };
    // An unchanged form sends no request and still counts as submitted. The version is that of the
    // saved values on which the changes are based.
    if (Object.keys(changes).length) await setup({ version: saved.version, changes });
  }

  return (
    <FormDialog
      title={t("setup.title", { name: exhibitor.companyName })}
      draftPlace={`lead-setup/${exhibitor.id}`}
      initialValues={setupOf(exhibitor)}
      valuesOf={(copy) => setupOf(parse(LeadExhibitor, copy))}
      onSubmit={(values, { saved }) => save(values, saved)}
      onClose={onClose}
    >
      <RatingsField />
      <SelectField
        name="trackingLinkId"
        id="lead-setup-link"
        label={t("setup.link")}
        hint={t("setup.linkHint")}
        options={optionsOf(t("setup.noLink"), links, exhibitor.trackingLink)}
      />
      <SelectField
        name="organisationId"
        id="lead-setup-team"
        label={t("setup.team")}
        hint={t("setup.teamHint")}
        options={optionsOf(t("setup.noTeam"), teams, exhibitor.organisation)}
      />
    </FormDialog>
  );
}

function RatingsField() {
  const { t } = useLeadLabels();
  // An undefined result lets the words pass. A problem becomes part of the label's key:
  // "duplicate" gives `ratings.errors.duplicate`.
  const { value, error, set } = useField<string[]>("ratings", (words) => {
    const { problem } = checkRatings(words);
    return problem && t(`ratings.errors.${problem}`);
  });
  return (
    <div data-field-name="ratings">
      <RatingWordsEditor words={value} onChange={set} error={error} idPrefix="lead-setup" />
    </div>
  );
}
