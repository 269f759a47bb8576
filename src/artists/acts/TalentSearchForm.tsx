/*
 * Asks for a search text and whether an artist or a streamer is meant, and hands both to the
 * caller, which does the searching. The text is required and starts empty, while the type starts
 * as artist, so a submitted search has both.
 */
import { Search } from "lucide-react";
import { useTranslation } from "react-i18next";
import { Form, SubmitButton } from "@/kernel/form/Form";
import { RadioField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";

export interface TalentSearch {
  query: string;
  /**
   * These are the values of the radio options below; another type can't be chosen until it has an
   * option there.
   */
  type: "artist" | "streamer";
}

/** Needs the `events` catalogue. */
export function TalentSearchForm({ onSearch }: { onSearch: (search: TalentSearch) => void }) {
  const { t } = useTranslation(["events", "common"]);
  return (
    <Form<TalentSearch>
      className="talent-search-form"
      draftName={false}
      initialValues={{ query: "", type: "artist" }}
      onSubmit={(search) => onSearch(search)}
    >
      <TextField id="query" name="query" label={t("talent.query")} required isFirst />
      <RadioField
        name="type"
        options={[
          { value: "artist", label: t("talent.artist"), id: "talentSearchTypeArtist" },
          { value: "streamer", label: t("talent.streamer"), id: "talentSearchTypeStreamer" },
        ]}
      />
      <SubmitButton className="btn-search" startIcon={<Search aria-hidden size={16} />}>
        {t("common:search")}
      </SubmitButton>
    </Form>
  );
}
