/*
 * Builds the chart options of the sales report from figures that are already counted and coloured:
 * a line chart of the days with two scales, and a ring with its total in the middle. Both are
 * plain functions of their input and keep no state.
 */
import type { ChartOption } from '@/components/records/ChartView.vue'
import type { daysOf, Ring } from './sales'

const fontSize = 8

/**
 * Pieces use the left axis, which has whole steps, and KVAH the right one, whose grid lines are
 * hidden so that two grids don't overlap. The label interval is the number of days skipped between
 * labels: 31 days give 5 - 1 = 4, so days 1, 6, 11 and so on to 31 are named.
 */
export function progressChart(days: ReturnType<typeof daysOf>): ChartOption {
  const axis = { type: 'value', splitNumber: 5, axisLabel: { fontSize } } as const
  const line = { type: 'line', smooth: true, showAllSymbol: true, symbolSize: 4 } as const
  return {
    color: ['#2fc25b', '#1890ff'],
    legend: { bottom: 0 },
    grid: { top: 16, right: 8, bottom: 48, left: 8 },
    tooltip: {
      trigger: 'axis',
      // The points may come as one or as an array; wrapping and flattening handles both.
      formatter: points =>
        [points]
          .flat()
          .map(({ name, seriesName, value }) => `${name} ${seriesName}:${value}`)
          .join('\n'),
    },
    xAxis: {
      type: 'category',
      data: days.map(day => day.label),
      // At most seven labels.
      axisLabel: { fontSize, interval: Math.max(0, Math.ceil(days.length / 7) - 1) },
    },
    yAxis: [
      { ...axis, minInterval: 1, splitLine: { lineStyle: { color: '#f0f0f0' } } },
      { ...axis, splitLine: { show: false } },
    ],
    series: [
      { ...line, name: '销量', data: days.map(day => day.num) },
      { ...line, name: '总KAVH', data: days.map(day => day.kvah), yAxisIndex: 1 },
    ],
  }
}

/**
 * The title and the ring share the 36% from the left, so they must be moved together. A total of
 * more than six characters gets the smaller font to fit the hole.
 */
export const ringChart = ({ segments, total, unit }: Ring): ChartOption => ({
  // Hiding a segment would make the total in the centre untrue.
  legend: { orient: 'vertical', right: 0, top: 'middle', icon: 'circle', itemWidth: 8, selectedMode: false },
  tooltip: { formatter: '{b}:{c}' },
  title: {
    text: total,
    subtext: unit,
    left: '36%',
    top: '40%',
    padding: 0,
    itemGap: 4,
    textAlign: 'center',
    textStyle: { fontSize: total.length > 6 ? 13 : 18 },
  },
  series: {
    type: 'pie',
    center: ['36%', '50%'],
    radius: ['38%', '58%'],
    startAngle: 45,
    label: { formatter: '{d}%', fontSize: 10, overflow: 'none' },
    labelLine: { length: 6, length2: 4 },
    percentPrecision: 1,
    data: segments.map(({ name, value, colour }) => ({ name, value, itemStyle: { color: colour } })),
  },
})
