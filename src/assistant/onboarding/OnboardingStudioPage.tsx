/*
 * Shows the page on which a brand is introduced to the assistant, by call or in writing, beside
 * its artwork and the topics learnt. The studio query gives the saved state, and the
 * conversation's log adds topics as they are learnt. Merged, they drive the topic cards, the
 * progress count and the next question. New topics, or a lack of artwork, ask for a painting.
 */
import { Phone } from "lucide-react";
import { useEffect, useEffectEvent } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { onboardingVoiceWalkthrough } from "@/kit/walkthrough/definitions/account";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useAssistantTabs, useTabsState } from "../conversation/useAssistantTabs";
import { CallBar } from "../voice/CallBar";
import { useTabsCall } from "../voice/useTabsCall";
import { newestTopics, TOPIC_KEYS, topicsFromRunLog } from "./studio";
import { StudioArtworkCard } from "./StudioArtworkCard";
import { StudioConversation } from "./StudioConversation";
import { StudioTopicCard } from "./StudioTopicCard";
import { useOnboardingStudio } from "./useOnboardingStudio";
import "./studio.css";

/**
 * Given to both the tabs and the call, so that written and spoken turns belong to the same stage.
 */
const STAGE = "brand_onboarding";

export function OnboardingStudioPage() {
  const { id, displayName } = useOpenBrand();
  // The key mounts a new `Studio` for another brand. The tabs depend only on storage key and
  // stage, so without it the previous brand's conversation would stay on the page.
  return <Studio key={id} brandId={id} name={displayName} />;
}

function Studio({ brandId, name }: { brandId: string; name: string }) {
  const { t } = useTranslation("agent");
  const store = useAssistantTabs({ stage: STAGE });
  const call = useTabsCall(store, STAGE);
  // On a restart the call ends first, as it works on the tab that is then closed. The active tab
  // is read from the store at that moment, not from the last draw.
  const { query, requestPainting, repaint, startAgain } = useOnboardingStudio(brandId, {
    onRestart() {
      call.end();
      store.closeTab(store.getState().activeTabId);
    },
  });
  // The walkthrough's marked parts are drawn inside `LoadState` from the loaded studio, so it
  // waits for the data.
  useWalkthrough(onboardingVoiceWalkthrough, { enabled: !!query.data });

  // The picker returns the log itself, which stays the same object until it changes. The empty
  // array stands outside it, because a new array from each call would look like a change every
  // time.
  const learnt = topicsFromRunLog(useTabsState(store, () => store.tab()?.log) ?? [], brandId);
  // The progress count is the length of this list, so it must hold no topic key twice.
  const topics = newestTopics([...(query.data?.topics ?? []), ...learnt]);
  const topicAt = (key: string) => topics.find((topic) => topic.key === key);
  // The first topic in the fixed order that is still unknown. Once there is none, the opening line
  // changes and the finish button takes over the primary look from the call button.
  const nextKey = TOPIC_KEYS.find((key) => !topicAt(key));

  // `learnt` is a new array on each draw, so the effect below compares this string instead. A
  // topic "look" at version 3 adds "look3", and a later version of the same topic changes the
  // string too. Nothing learnt gives an empty string.
  const news = learnt.map(({ key, version }) => key + version).join();
  // False until the studio has loaded, so no painting is asked for on a guess.
  const lacksArtwork = !!query.data?.canPaint && !query.data.artwork;
  // Lets the effects call the latest `requestPainting` without depending on it; as a dependency, a
  // new function on each draw would run them again.
  const paint = useEffectEvent(requestPainting);
  // `void` keeps the result from being returned to React, which would take it for a cleanup
  // function.
  useEffect(() => void (news && paint()), [news]);
  // Runs again only when the value flips, so further draws while the artwork is still lacking ask
  // for nothing more.
  useEffect(() => void (lacksArtwork && paint()), [lacksArtwork]);

  // Starting again is offered as soon as there is a topic or an artwork to give up. The way to the
  // events stays open throughout, even with topics left.
  return (
    <DashboardSectionShell
      title={t("onboarding.title", { brand: name })}
      subtitle={t("onboarding.subtitle")}
      actions={
        <>
          {(topics.length > 0 || query.data?.artwork) && (
            <Button variant="tertiary" onClick={() => startAgain.start()}>
              {t("onboarding.startAgain")}
            </Button>
          )}
          <Button as={Link} to={`/brand/${brandId}/events`} variant={nextKey ? "tertiary" : "primary"}>
            {t("onboarding.finish")}
          </Button>
        </>
      }
    >
      <LoadState of={query} failedTitle={t("onboarding.loadFailed")}>
        {(studio) => (
          <div className="tw:@container">
            <div className="tw:grid tw:grid-cols-1 tw:gap-4 tw:@3xl:grid-cols-2">
              <Card
                data-walkthrough="onboarding-conversation"
                title={t("onboarding.transcriptTitle")}
                className="tw:flex tw:flex-col"
                contentClassName="tw:flex tw:grow tw:flex-col tw:gap-3"
              >
                <div data-walkthrough="onboarding-call-controls" className="tw:flex tw:flex-col tw:gap-2">
                  {call.isOn ? (
                    <CallBar call={call} />
                  ) : (
                    <Button
                      variant={nextKey ? "primary" : "tertiary"}
                      startIcon={<Phone aria-hidden size={16} />}
                      fitContent
                      onClick={call.start}
                    >
                      {t("onboarding.startCall")}
                    </Button>
                  )}
                  {call.message && (
                    <Callout role="alert" iconName="warning">
                      {call.message}
                    </Callout>
                  )}
                </div>
                <StudioConversation
                  store={store}
                  opening={
                    nextKey
                      ? t("onboarding.opening", { question: t(`onboarding.topics.${nextKey}.waiting`) })
                      : t("onboarding.openingDone")
                  }
                />
              </Card>
              <StudioArtworkCard studio={studio} repaint={repaint} />
              <Card
                data-walkthrough="onboarding-progress"
                title={t("onboarding.progressTitle")}
                subtitle={t("onboarding.progressHint")}
                rightAction={
                  <output className="tw:text-sm tw:text-ink-soft">
                    {t("onboarding.progress", { done: topics.length, total: TOPIC_KEYS.length })}
                  </output>
                }
                className="tw:col-span-full"
              >
                <ul className="tw:grid tw:grid-cols-1 tw:gap-3 tw:@lg:grid-cols-2 tw:@3xl:grid-cols-3">
                  {TOPIC_KEYS.map((key) => (
                    <StudioTopicCard key={key} topicKey={key} topic={topicAt(key)} />
                  ))}
                </ul>
              </Card>
            </div>
          </div>
        )}
      </LoadState>
      {startAgain.dialog}
    </DashboardSectionShell>
  );
}
