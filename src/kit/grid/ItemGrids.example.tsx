/*
 * Shows the same orders in two grids: three cards in one of equal heights, and the whole list in
 * one that, beyond 48 items, draws only the rows near its scroll position.
 */
import { exampleOrders, type ExampleOrder } from "../table/example-orders";
import { EqualHeightGrid } from "../classic/EqualHeightGrid";
import { ResponsiveItemGrid } from "./ResponsiveItemGrid";

const orders = exampleOrders(2000);
const idOf = ({ id }: ExampleOrder) => id;

/**
 * Repeating the sentence by quantity makes the cards differ in height. The key serves the plain
 * map below; the second grid keys by idOf.
 */
const card = ({ id, reference, name, ticket, quantity }: ExampleOrder) => (
  <article key={id} className="tw:rounded-card tw:border tw:border-line tw:p-4">
    <p data-content className="tw:text-ink-soft">
      {`${name} bought ${ticket.toLowerCase()} tickets. `.repeat(quantity)}
    </p>
    <p className="tw:mt-3 tw:border-t tw:border-line tw:pt-3 tw:font-medium">{reference}</p>
  </article>
);

export default function ItemGridsExample() {
  return (
    <div className="tw:grid tw:gap-6">
      <EqualHeightGrid itemSelector="[data-content]" className="tw:md:grid-cols-3">
        {orders.slice(0, 3).map(card)}
      </EqualHeightGrid>
      <ResponsiveItemGrid items={orders} getItemKey={idOf} renderItem={card} maxHeightClassName="tw:max-h-96" />
    </div>
  );
}
