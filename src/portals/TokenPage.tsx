import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { OfflineNotice } from "@/kernel/cache/OfflineNotice";
import { OutdatedNote } from "@/kernel/cache/OutdatedNote";
import { useDocumentTitle } from "@/kernel/document-title";
import { PageNotice } from "@/kernel/frame/PageNotice";
import { Button } from "@/kit/actions/Button";
import { holdsUnsavedInput } from "@/kit/browser/useHeldTab";
import type { IconName } from "@/kit/icons/Icon";
import { PageTitleContext } from "@/kit/layout/page-title";
import { Callout } from "@/kit/status/Callout";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { OrganiserMark } from "./OrganiserMark";
import { PublicFrame } from "./PublicFrame";
import type { ClosedLink, tokenLinkQuery } from "./token-link";

type Notice = [title: string, body?: ReactNode];

interface TokenPageProps<Page> {
  link: ReturnType<typeof tokenLinkQuery<Page>>;
  texts: { loading: string; failed: Notice; notFound: Notice; closed: (link: ClosedLink) => Notice };
  closedIcon?: IconName;
  width?: number | string;
  /** The last good page stays in sight when it can't be read again, which it is whenever somebody comes back to it. */
  keepsLastPage?: boolean;
  /** The words for a failed read already say how to try again. */
  hasNoRetry?: boolean;
  /** A page that goes on without a connection, and tells so itself. */
  worksOffline?: boolean;
  children: (page: Page) => ReactNode;
}

function DocumentTitle({ name }: { name: string }) {
  useDocumentTitle(name);
  return null;
}
const nameDocument = (name: string) => <DocumentTitle name={name} />;

/** A page that a link opens: it loads, or says why it doesn't. */
export function TokenPage<Page>(props: TokenPageProps<Page>) {
  const {
    texts,
    closedIcon = "clock-2",
    width,
    worksOffline,
    keepsLastPage = worksOffline,
    hasNoRetry,
    children,
  } = props;
  const { t } = useTranslation();
  // Phones keep a page open for days, and where people are expected may have changed since.
  const refetchOnWindowFocus = keepsLastPage && !worksOffline;
  const query = useQuery({ ...props.link, refetchOnWindowFocus });
  const { data: link, isError, isFetching, refetch } = query;
  const hasFailed = isError && (!link || (link.state === "active" && !keepsLastPage));
  const [shown, setShown] = useState<{ link?: typeof link; page?: Page }>({});
  if (link !== shown.link) {
    // A page whose link has closed goes, but for input that would go with it. Never a desk's: its phone may be lost.
    const lastPage = !worksOffline && holdsUnsavedInput() ? shown.page : undefined;
    setShown({ link, page: link?.state === "active" ? link.page : lastPage });
  }

  function notice(): ReactNode {
    if (!link) return !hasFailed && <LoadingBar title={texts.loading} className="tw:min-h-[60vh]" />;
    if (link.state === "active") return null;
    const isMissing = link.state === "not_found";
    const [title, body] = isMissing ? texts.notFound : texts.closed(link);
    return (
      <>
        {!isMissing && <OrganiserMark organiser={link.organiser} />}
        <PageNotice iconName={isMissing ? "warning" : closedIcon} title={title}>
          {body}
        </PageNotice>
        {shown.page && <Callout iconName="copy">{t("linkPages.unsent")}</Callout>}
      </>
    );
  }

  const retry = (
    <Button variant="tertiary" isLoading={isFetching} onClick={() => void refetch()}>
      {t("tryAgain")}
    </Button>
  );
  return (
    <PageTitleContext value={nameDocument}>
      <PublicFrame width={width} isStanding={!!link}>
        {hasFailed && (
          <PageNotice iconName="warning" title={texts.failed[0]} actions={!hasNoRetry && retry}>
            {texts.failed[1]}
          </PageNotice>
        )}
        {notice()}
        {isError && !hasFailed && link?.state === "active" && !worksOffline && <OutdatedNote of={query} />}
        {shown.page && (
          // Out of sight after a failure but still there, so that what was typed outlives the retry.
          <div className={hasFailed ? "tw:hidden" : "tw:contents"}>{children(shown.page)}</div>
        )}
      </PublicFrame>
      {!worksOffline && <OfflineNotice />}
    </PageTitleContext>
  );
}
