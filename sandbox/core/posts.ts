import { depart } from './departs'
import { idOf } from './ids'

/** A job in a department, and the accounts of those who hold it. */
export interface Post {
  id: string
  postName: string
  orgCode: string
  holders: string[]
}

const all = [
  ['安全员', '安全环保部', '1001'],
  ['厂长', '炼铁厂', '1003'],
  ['热风炉工', '高炉车间', '1002 1005 1008'],
  ['煤气防护员', '高炉车间', '1002'],
  ['值班电工', '电气车间', '1004'],
  ['球罐区值守', '能源动力厂', '1004 1001'],
  ['炉前工', '转炉车间', '1021 1024'],
  ['制氧工', '气体公司', '1011'],
] as const

export type PostName = (typeof all)[number][0]

export const posts: Post[] = all.map(([postName, departName, holders]) => ({
  id: idOf(`post ${postName}`),
  postName,
  orgCode: depart(departName).orgCode,
  holders: holders.split(' '),
}))

/** A post by its name, for seeds. */
export const post = (name: PostName) => posts.find(({ postName }) => postName === name)!

export const postsOf = (username: string) => posts.filter(({ holders }) => holders.includes(username))
