/*
 * Shows the small display components together on one page with sample values, most of them from
 * this folder. Three pieces of state make the search field, the pager and its show-all checkbox
 * respond, since those controls take their values from outside. The other actions lead to an empty
 * handler.
 */
import { useState } from "react";
import { Address } from "../values/Address";
import { CardSearch } from "./CardSearch";
import { CardToolbar } from "./CardToolbar";
import { Currency } from "./Currency";
import { CustomClipboardButton } from "./CustomClipboardButton";
import { DateLabel } from "../display/DateLabel";
import { Divider } from "./Divider";
import { EmptyBar } from "./EmptyBar";
import { EmptyCardContent } from "./EmptyCardContent";
import { Icon } from "./Icon";
import { IconButton } from "./IconButton";
import { InfoTooltip } from "./InfoTooltip";
import { Link } from "./Link";
import { Pagination } from "./tables/Pagination";
import { Pane, TabView } from "./TabView";

/**
 * Named after the prop so that the actions below can use the shorthand `onClick`.
 */
const onClick = () => {};

export default function DisplayExample() {
  // `setSearch` is passed straight to `CardSearch`, which calls it with the text and the event; a
  // state setter uses only the first argument. No `onSubmit` is given, so Enter and the magnifier
  // do nothing with the text.
  const [search, setSearch] = useState("");
  // Pages count from 1. With 101 items at 50 a page there are three, the last holding a single
  // item.
  const [page, setPage] = useState(1);
  // Follows the second argument of the checkbox's handler and goes back to the pager as
  // `disablePageSize`.
  const [showsAll, setShowsAll] = useState(false);
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <CardToolbar
        primaryActions={[{ label: "New ticket", icon: "fa-plus", variant: "primary", onClick }]}
        secondaryActions={[
          { label: "Share", icon: "fa fa-facebook", onClick },
          { icon: "fa-refresh", tooltip: "Refresh", onClick },
        ]}
      />
      <CardSearch value={search} onChange={setSearch} />
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-5 tw:gap-y-2">
        <Address displayName="Lantern Hall" city="Rotterdam" />
        <DateLabel value="2027-03-05T20:00:00Z" tz="Europe/Amsterdam" />
        <span>
          <Currency value={123456} code="EUR" />
          <InfoTooltip text="Before fees." />
        </span>
        <Link href="#terms">Terms</Link>
        <CustomClipboardButton clipboardText="EARLY10" label="EARLY10" />
        <IconButton variant="tertiary" aria-label="Close">
          <Icon type="close" size="medium" />
        </IconButton>
      </div>
      <Divider>or</Divider>
      <TabView all>
        <Pane title="Tickets">
          <EmptyCardContent onButtonClick={onClick} />
        </Pane>
        <Pane title="Add-ons">
          <EmptyBar />
        </Pane>
      </TabView>
      <Pagination
        activePage={page}
        itemsCountPerPage={50}
        totalItemsCount={101}
        onChange={setPage}
        addDisplayAllData
        disablePageSize={showsAll}
        onChangeDisplayAllDataCheckbox={(_, next) => setShowsAll(next)}
      />
    </div>
  );
}
