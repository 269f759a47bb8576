/*
 * Asks which leads are to get a draft, everyone or those with one rating, and hands the choice to
 * onDraft. The ratings on offer are gathered from the leads themselves, so a word that no
 * contactable lead carries isn't offered.
 */
import { useQuery } from "@tanstack/react-query";
import { wholeQuery } from "@/kernel/cache/queries";
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField } from "@/kit/form/fields";
import { mayContact, startingRatings } from "@/site/leads";
import { useLeadLabels } from "@/site/useLeadLabels";
import { portalLeadsQuery, type DraftWish } from "./useOrganisationPortalActions";

interface DraftDialogProps {
  token: string;
  isOpen: boolean;
  ratings: string[];
  onDraft: (wish: DraftWish) => Promise<unknown>;
  onClose: () => void;
}

/** Whom Orin writes a first draft to. */
export function DraftDialog({ token, ratings, onDraft, onClose }: DraftDialogProps) {
  const { t, defaultRatings } = useLeadLabels();
  // Until the leads have loaded the list is empty, and "everyone" is the sole option.
  const leads = useQuery(wholeQuery(portalLeadsQuery(token))).data ?? [];
  // Staff rate in their phone's language, and with the words of their day.
  const given = new Set(leads.filter(mayContact).flatMap(({ rating }) => rating || []));
  // Keeps the exhibitor's order for the words in use. Were the starting words hot, warm and cold,
  // and the leads rated cold and chaud, this would leave cold.
  const usual = startingRatings(ratings, defaultRatings()).filter((word) => given.has(word));
  // A Set keeps the place where a word first came, so the usual words lead and the others follow
  // without repeats: cold, then chaud in that example.
  const words = [...new Set([...usual, ...given])];
  return (
    <FormDialog
      size="sm"
      title={t("followUps.draft")}
      submitLabel={t("followUps.draftConfirm")}
      draftName={false}
      initialValues={{ rating: "" }}
      onSubmit={onDraft}
      onClose={onClose}
    >
      <p>{t("followUps.draftBody")}</p>
      <SelectField
        name="rating"
        label={t("followUps.whom")}
        options={[
          { value: "", label: t("followUps.everyone") },
          ...words.map((word) => ({ value: word, label: t("followUps.rated", { word }) })),
        ]}
      />
    </FormDialog>
  );
}
