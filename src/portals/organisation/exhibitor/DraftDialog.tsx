import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField } from "@/kit/form/fields";
import { startingRatings } from "@/site/leads";
import { useLeadLabels } from "@/site/useLeadLabels";
import type { DraftWish } from "./useOrganisationPortalActions";

interface DraftDialogProps {
  isOpen: boolean;
  ratings: string[];
  onDraft: (wish: DraftWish) => Promise<unknown>;
  onClose: () => void;
}

/** Whom Orin writes a first draft to. */
export function DraftDialog({ ratings, onDraft, onClose }: DraftDialogProps) {
  const { t, defaultRatings } = useLeadLabels();
  const words = startingRatings(ratings, defaultRatings());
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
