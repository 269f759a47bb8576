/*
 * Lets the user pick one of an event's alternative views, loading the list itself. Until there is
 * something to pick it shows a loading bar, an error with a retry button, or a link to where a
 * view can be created. The choice is passed as a string id, with an empty string for none.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useAlternativeViews } from "@/events/alternative-view-service";
import { Button } from "@/kit/actions/Button";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { sentenceGap } from "@/kit/values/sentences";

interface AlternativeViewSelectProps {
  eventId: string;
  value: string;
  onChange: (viewId: string) => void;
  id?: string;
  error?: string;
  disabled?: boolean;
}

/**
 * The rest, id, error and disabled, goes to the Select untouched.
 */
export function AlternativeViewSelect({ eventId, value, onChange, ...select }: AlternativeViewSelectProps) {
  const { t } = useTranslation("experiments", { keyPrefix: "variants" });
  const { data: views, isPending, isFetching, refetch } = useAlternativeViews(eventId);
  if (isPending) return <LoadingBar />;
  // Must come before the length test. It looks at the data rather than at an error, so a list
  // already loaded stays usable.
  if (!views)
    return (
      <Callout role="alert" iconName="warning">
        <p>{t("viewsLoadError")}</p>
        <Button variant="tertiary" size="xs" fitContent isLoading={isFetching} onClick={() => void refetch()}>
          {t("viewsRetry")}
        </Button>
      </Callout>
    );
  if (!views.length)
    return (
      <Callout iconName="info">
        <p>
          {t("noAlternativeViews")}
          {sentenceGap()}
          <Link className="tw:link" to={`/event/${eventId}/details`}>
            {t("createView")}
          </Link>
        </p>
      </Callout>
    );
  // Ids become strings to match the value prop. A blank name falls back to a numbered label, so id
  // 12 named "  " is labelled with 12.
  const options = views.map(({ viewId: id, displayName }) => ({
    value: String(id),
    label: displayName?.trim() || t("viewNumber", { id }),
  }));
  return (
    <Select
      {...select}
      isSearchable
      isClearable
      placeholder={t("pickViewPlaceholder")}
      options={options}
      value={options.find((option) => option.value === value) ?? null}
      onChange={(option) => onChange(option?.value ?? "")}
    />
  );
}
