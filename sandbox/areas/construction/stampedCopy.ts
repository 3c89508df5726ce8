/*
 * Builds an SVG sheet from an application: a title, a table of six rows and a round stamp. The
 * text is put together in memory and handed to seedFile, whose result is returned.
 */
import type { EntryRecord, PermitApplication } from '@/areas/construction/records'
import { seedFile } from '../../core/files'
import { escape } from '../../outside'

/**
 * The stamp reaches up to 880 - 110 = 770, below the table, which ends at 210 + 6 × 84 = 714.
 */
const stamp =
  '<g transform="translate(580 880) rotate(-12)" fill="#d3302f" text-anchor="middle" opacity=".85">' +
  '<circle r="110" fill="none" stroke="#d3302f" stroke-width="6"/><text y="-40" font-size="30">安全环保部</text>' +
  '<text y="22" font-size="56">★</text><text y="66" font-size="26">审批专用章</text></g>'

/** Draws an approved application as a stamped sheet. Returns its stored path. */
export function stampedCopy(title: string, row: PermitApplication | EntryRecord): string {
  // A missing value becomes an empty cell. Values are escaped because a sign such as < in a
  // project name would break the markup.
  const lines = [
    ['编号', row.number],
    ['施工单位', row.applyDepart],
    ['项目名称', row.projectName],
    ['所在单位', row.projectDepartName],
    ['施工地点', row.projectLocation],
    ['有效期', `${row.startDate} 至 ${row.endDate}`],
  ].map(
    ([label, value], nth) =>
      `<g transform="translate(70 ${210 + 84 * nth})" font-size="28"><path d="M0 0h660v84H0zM170 0v84" fill="none" stroke="#333"/>` +
      `<text x="20" y="52">${label}</text><text x="190" y="52">${escape(value ?? '')}</text></g>`,
  )
  // The path depends on the number alone, so copies of one application share it.
  return seedFile(
    `/group1/korvane/stamped/${row.number}.svg`,
    'image/svg+xml',
    '<svg xmlns="http://www.w3.org/2000/svg" width="800" height="1130" viewBox="0 0 800 1130" font-family="serif">' +
      `<path fill="#fff" d="M0 0h800v1130H0z"/><text x="400" y="140" font-size="48" text-anchor="middle">${title}</text>` +
      `${lines.join('')}${stamp}</svg>`,
  )
}
