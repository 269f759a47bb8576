import { useState } from "react";
import type { ChartOptions, PickedSeat } from "./chart-options";
import { chartEventIdOf, MAIN, type ChartProps } from "./chart-service";
import { ProviderChart } from "./ProviderChart";
import { SeatsIoSeasonEventPicker } from "./SeatsIoSeasonEventPicker";

/** The day that a chart shows, and the seats picked on it. */
export function useSeatPick() {
  const [activeId, setActiveId] = useState(MAIN);
  const [seats, setSeats] = useState<PickedSeat[]>([]);
  return { activeId, setActiveId, seats, setSeats };
}

type SeatPickerProps = ChartProps &
  Partial<Pick<ChartOptions, "selectable" | "maxSelected">> & {
    pick: {
      activeId: string;
      setActiveId: (id: string) => void;
      seats?: { id: string }[];
      setSeats: (seats: PickedSeat[]) => void;
    };
  };

/** The provider's chart, under a choice of the day where it is a season's. Another day starts without seats. */
export function SeatPicker({ event, chart, pick, selectable = ["available"], maxSelected }: SeatPickerProps) {
  return (
    <>
      {chart.seasonData && (
        <SeatsIoSeasonEventPicker
          seasonData={chart.seasonData}
          preselectedSeatsIoId={pick.activeId}
          onEventChange={(id) => {
            pick.setSeats([]);
            pick.setActiveId(id);
          }}
        />
      )}
      <ProviderChart
        {...{ selectable, maxSelected }}
        eventId={event.id}
        chartEventId={chartEventIdOf(chart, pick.activeId)}
        selected={pick.seats?.map(({ id }) => id)}
        onSelectionChange={pick.setSeats}
      />
    </>
  );
}
