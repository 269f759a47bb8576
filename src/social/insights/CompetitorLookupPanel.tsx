/*
 * Looks up another business's profile by username and sets its follower count against that of the
 * brand's account. The panel first decides whether the account can do this at all, and otherwise
 * explains why not. In the lookup, the name being typed and the name submitted are kept apart, and
 * only the latter drives the query.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { failureMessage } from "@/kernel/api/failures";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatStrip } from "@/kit/display/StatStrip";
import { Input } from "@/kit/inputs/Input";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { Callout } from "@/kit/status/Callout";
import type { SocialAccount } from "../accounts/social-accounts";
import { profileQuery } from "./performance-records";

interface CompetitorLookupPanelProps {
  brandId: string;
  account: SocialAccount;
}

/** Shows another business's account beside the brand's own. */
export function CompetitorLookupPanel({ brandId, account }: CompetitorLookupPanelProps) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "competitor" });
  // Three cases, in this order: an account with the capability gets the form; an Instagram account
  // without it gets a link to the accounts page; another platform is told that this is for
  // Instagram. The capability is asked first, so the platform matters only where it is lacking.
  return (
    <CollapsibleCard closed title={t("toggle")} contentClassName="tw:flex tw:flex-col tw:items-start tw:gap-4">
      {account.capabilities.businessDiscovery ? (
        <ProfileLookup brandId={brandId} account={account} />
      ) : account.platform === "instagram" ? (
        <>
          <p>{t("locked")}</p>
          <Button as={Link} variant="tertiary" to={`/brand/${brandId}/social/accounts`}>
            {t("lockedCta")}
          </Button>
        </>
      ) : (
        <p>{t("instagramOnly")}</p>
      )}
    </CollapsibleCard>
  );
}

function ProfileLookup({ brandId, account }: CompetitorLookupPanelProps) {
  const { t } = useTranslation("socialAnalytics", { keyPrefix: "competitor" });
  const format = useFormat();
  const [typed, setTyped] = useState("");
  // Part of the query, unlike typed, so that keystrokes cause no requests.
  const [submitted, setSubmitted] = useState("");
  // Nothing is asked by itself before the first submit. A failure shows at once instead of after
  // repeated tries, which would seldom help with a mistyped name.
  const lookup = useQuery({ ...profileQuery(brandId, account.id, submitted), enabled: !!submitted, retry: false });
  const profile = lookup.data;
  // Prefers the username in the answer and falls back on what was submitted, for instance when the
  // profile comes without one.
  const handle = `@${profile?.username || submitted}`;
  return (
    <>
      <p className="tw:text-ink-soft">{t("hint")}</p>
      <form
        className="tw:flex tw:w-full tw:max-w-xl tw:gap-2"
        onSubmit={(event) => {
          // Keeps the browser from sending the form itself and reloading the page.
          event.preventDefault();
          const username = typed.trim().replace(/^@/, "");
          // Submitting the same name again leaves the state and so the query key as they are, and
          // nothing would happen; the explicit refetch makes it ask anew.
          if (username === submitted) void lookup.refetch();
          else if (username) setSubmitted(username);
        }}
      >
        <Input
          className="tw:grow"
          aria-label={t("placeholder")}
          placeholder={t("placeholder")}
          value={typed}
          onChange={({ target }) => setTyped(target.value)}
        />
        <Button type="submit" variant="tertiary" disabled={!typed.trim()} isLoading={lookup.isFetching}>
          {t("search")}
        </Button>
      </form>
      {lookup.isError && (
        <Callout iconName="warning" role="alert">
          {failureMessage(lookup.error, t("error"))}
        </Callout>
      )}
      {profile && (
        <section aria-label={handle} className="tw:flex tw:w-full tw:flex-col tw:gap-3">
          <p className="tw:flex tw:flex-wrap tw:items-baseline tw:gap-x-2">
            <strong>{profile.name || handle}</strong>
            {profile.name && profile.username && <span className="tw:text-ink-soft">{handle}</span>}
          </p>
          <StatStrip
            items={[
              { key: "followers", label: t("followers"), value: format.compact(profile.followersCount) },
              { key: "posts", label: t("posts"), value: format.compact(profile.mediaCount) },
            ]}
            caption={account.followersCount !== null && t("yours", { value: format.compact(account.followersCount) })}
          />
          {profile.biography && <p className="tw:whitespace-pre-line">{profile.biography}</p>}
        </section>
      )}
    </>
  );
}
