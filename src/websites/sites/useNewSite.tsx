/*
 * Leads a new website from the dialog to its editor along one of two paths. A template makes the
 * website at once through `createSite` and then goes to it. The other sources start a job with
 * Orin, whose id joins `starts`, and each entry there gets its own progress element. `source` both
 * opens the dialog and tells it which way to begin.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { useWrite } from "@/kernel/form/useWrite";
import { readWebAddress } from "@/kit/values/web-address";
import type { useSiteActions } from "./useSiteActions";
import { AiStartProgress } from "./AiStartProgress";
import { NewSiteDialog, type NewSite, type StartSource } from "./NewSiteDialog";
import { startWithAi } from "./site-starts";

/**
 * Sends only the field that belongs to the chosen source, even if others were filled in before:
 * spreading `false` adds nothing. A name of blanks becomes undefined, and event ids go as numbers,
 * so ["101", "102"] is sent as [101, 102].
 */
const toRequest = ({ source, eventIds, url, flyerUrl, description, template, name }: NewSite) => ({
  source,
  name: name.trim() || undefined,
  structural_template: template || undefined,
  ...(source === "events" && { event_ids: eventIds.map(Number) }),
  ...(source === "url" && { url: readWebAddress(url) }),
  ...(source === "document" && { flyer_url: flyerUrl }),
  ...(source === "description" && { description }),
});
type StartRequest = ReturnType<typeof toRequest>;

/** "New website": its dialog, and what follows Orin while she builds. The page places `dialogs`. */
export function useNewSite(brandId: string, { createSite }: ReturnType<typeof useSiteActions>) {
  const { t } = useTranslation("websiteBuilder");
  const goOn = useGoOn();
  const [source, setSource] = useState<StartSource>();
  // The request is kept beside the job's id so that a retry can send the same one again. It is a
  // list because a second build may start while the first still runs.
  const [starts, setStarts] = useState<{ id: string; request: StartRequest }[]>([]);

  const start = useWrite({
    write: (request: StartRequest, attempt) => startWithAi(brandId, request, attempt),
    onSuccess: ({ id }, request) => setStarts((all) => [...all, { id, request }]),
    failure: t("aiStart.startFailed"),
  });

  async function submit(values: NewSite) {
    const { name, template, themeId } = values;
    if (values.source !== "template") return start(toRequest(values));
    const theme = themeId ? { theme_id: Number(themeId) } : {};
    // The new id is needed for the address, so going on has to wait for this answer.
    const { site } = await createSite({ name: name.trim(), structural_template: template, ...theme });
    return goOn(`/brand/${brandId}/websites/${site.id}`);
  }

  // The progress elements stand outside the condition on `source`, so closing the dialog doesn't
  // unmount them. The job's id as key keeps each one's state its own.
  const dialogs = (
    <>
      {source && (
        <NewSiteDialog brandId={brandId} source={source} onSubmit={submit} onClose={() => setSource(undefined)} />
      )}
      {starts.map(({ id, request }) => (
        <AiStartProgress
          key={id}
          brandId={brandId}
          jobId={id}
          onRetry={() => start.start(request)}
          onUseTemplate={() => setSource("template")}
        />
      ))}
    </>
  );
  return { open: () => setSource("events"), dialogs };
}
