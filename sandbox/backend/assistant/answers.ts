// What the stand-in's models have to say.
import type { Turn } from './history'

/**
 * Both texts are required here, while a Turn may go without reasoning.
 */
type Answer = Required<Pick<Turn, 'reasoning' | 'answer'>>

const ON_PICTURES: Answer = {
  reasoning: '先看主体和构图，再看光线与颜色，最后给出能马上动手的建议。',
  answer:
    '画面主体清楚，颜色也协调，第一眼就知道要看哪里。\n\n可以再试三点：\n1. 四周多留一些空白，缩成小图时更醒目。\n2. 把暗部提亮一档，细节会更完整。\n3. 需要加字的话放在上方，不超过十个字。',
}

/**
 * The first topic that matches wins, so the order counts. A message naming both 文案 and 图片 gets the
 * copywriting answer. The greeting stands last and matches only at the start, so "你好，写个脚本" still
 * gets the script.
 */
const BY_TOPIC: [topic: RegExp, Answer][] = [
  [
    /脚本|分镜/,
    {
      reasoning: '短视频要在前三秒留住人。选一个日常主题，用四个镜头讲完，每个镜头一句台词。',
      answer:
        '主题：下班后的十五分钟\n\n镜头一（3 秒）钥匙落在玄关。\n台词：今天，到此为止。\n\n镜头二（5 秒）热水冲进茶壶，白气升起。\n台词：先给自己泡一壶茶。\n\n镜头三（5 秒）窗边，城市的灯一盏盏亮起。\n台词：什么都不想，也很好。\n\n镜头四（2 秒）杯子特写。\n台词：你的十五分钟，留给了什么？',
    },
  ],
  [
    /文案/,
    {
      reasoning: '还不知道具体产品，先写一段通用的：从生活场景说起，语气像朋友推荐，结尾轻轻带出行动。',
      answer:
        '好东西不用多说，用过一次就会留在手边。\n\n我们把每个细节多想了一遍，只为让你的日常少一点将就。这个周末，把它带回家试试吧。\n\n告诉我产品的名字和最想说的一个优点，我可以写得更贴切。',
    },
  ],
  [
    /创意|方案/,
    {
      reasoning: '创意要落地，得先说清给谁用，再用最小的成本验证，最后才是放大。',
      answer:
        '可以分三步把它做实：\n\n1. 今天：用一句话写清它为谁解决什么问题。\n2. 本周：做一个最简单的样品，请五位朋友试用，记下他们卡住的地方。\n3. 本月：只改最常被提到的一点，再小范围发布。\n\n把你的想法发给我，我们从第一步开始。',
    },
  ],
  [
    /图片/,
    {
      reasoning: '用户提到了图片，但这条消息里还没有，先说明怎么上传。',
      answer: '好的。点输入框左边的加号上传图片，我会从构图、光线和颜色三个方面给出建议。记得先选一个支持图片的模型。',
    },
  ],
  [
    /^(你好|您好|嗨|在吗)/,
    {
      reasoning: '这是一句问候，简单回应，再说说我能做什么。',
      answer: '你好！我可以帮你写文案、想点子、分析图片，也可以只是聊聊天。今天想从哪件事开始？',
    },
  ],
]

/**
 * Quotes at most 20 characters of the question. Spreading the string splits it by code points, so
 * an emoji at the edge is not cut in half.
 */
const onAnythingElse = (asked: string): Answer => ({
  reasoning: '问题比较开放，先给一个思考的顺序，再请用户补充背景。',
  answer: `关于「${[...asked].slice(0, 20).join('')}」，我建议先想清楚两件事：最想得到什么结果，手上有多少时间。\n\n然后从最小的一步做起，边做边调整。再多告诉我一些背景，我可以给出更具体的建议。`,
})

/**
 * Pictures decide before any word of the question does; the open answer is left for text that no
 * topic matches.
 */
export const answerTo = (asked: string, pictures: string[]) =>
  pictures.length > 0 ? ON_PICTURES : (BY_TOPIC.find(([topic]) => topic.test(asked))?.[1] ?? onAnythingElse(asked))

/** Numbered paragraphs of exactly this many characters. */
export function longAnswer(length: number) {
  let text = ''
  // Adds whole paragraphs until the text is long enough, and the slice then trims the surplus. A
  // long reply of 2000 frames with 3 characters each asks for 6000. A length of 0 gives an empty
  // text.
  for (let day = 1; text.length < length; day++)
    text += `第 ${day} 天，我们沿着河继续往上游走。早上有雾，中午在桥边歇脚，傍晚把当天的见闻记在本子上。\n\n`
  return text.slice(0, length)
}
