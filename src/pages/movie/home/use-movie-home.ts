import { computed, reactive, ref, watch } from 'vue'
import { onShow } from '@/kit/pages'
import { getMovieCinemas, getMovieCities, getMovieFilms, type MovieConfig } from '@/tamsel/api/movie'
import { useLoad } from '@/tamsel/composables/use-load'
import { latestOnly } from '@/tamsel/helper/async'
import { sameId } from '@/tamsel/helper/id'
import { readSelectedCity } from '../cities'
import { movieNoticeText, readMovieConfig } from '../sales'
import { matching } from '../search'
import { useMovieCity } from './use-movie-city'

const searchedText = ({ name = '', address = '' }: { name?: string; address?: string }) => `${name} ${address}`

export function useMovieHome() {
  const { city, isLocating, settle } = useMovieCity()
  const mode = ref<'films' | 'cinemas'>('films')
  const coming = ref(false)
  const keyword = ref('')
  const config = ref<MovieConfig>()
  const listing = useLoad(loadMovieHome, { on: 'demand' })
  const loads = latestOnly()

  /** Back on the page, the list stays while it is read again and when that fails: the user keeps their place in it. */
  const shown = computed(() => (sameId(listing.data?.cityId, city.value?.id) && listing.data) || null)
  const films = computed(() => matching(shown.value?.films ?? [], keyword.value, searchedText))
  const cinemas = computed(() => matching(shown.value?.cinemas ?? [], keyword.value, searchedText))
  const count = computed(() => films.value.length + cinemas.value.length)
  const isLoading = computed(() => !shown.value && (listing.isBusy || listing.status === 'loading'))
  const error = computed(() => (shown.value ? '' : listing.message))

  const emptyText = computed(() => {
    if (!city.value) return '选择城市，看看附近有哪些好电影'
    if (keyword.value) return '没有找到相关结果，换个关键词试试'
    return mode.value === 'films' ? '当前城市暂无影片' : '当前城市暂无影院'
  })

  async function loadMovieHome() {
    const isLatest = loads.begin()
    config.value ??= await readMovieConfig()
    if (config.value.enabled !== true) throw new Error(movieNoticeText(config.value, '电影票服务暂不可用'))
    const cities = await getMovieCities()
    const cityId = isLatest() ? (await settle(cities))?.id : undefined
    if (!cityId || !isLatest()) return undefined
    if (mode.value === 'films') return { cityId, films: await getMovieFilms({ cityId, coming: coming.value }) }
    const searched = keyword.value.trim()
    return { cityId, searched, cinemas: await getMovieCinemas({ cityId, keyword: searched }) }
  }

  const restart = () => listing.reload({ clear: true })

  function chooseMode(chosen: typeof mode.value) {
    mode.value = chosen
    keyword.value = ''
    return restart()
  }

  function chooseComing(isComing: boolean) {
    coming.value = isComing
    return restart()
  }

  function retry() {
    config.value = undefined
    return restart()
  }

  // The backend has left out the cinemas that did not match, and an emptied field asks for all of them.
  watch(
    () => !keyword.value.trim() && !!shown.value?.searched,
    isOutdated => isOutdated && restart(),
  )
  onShow(() => {
    city.value = readSelectedCity()
    return listing.reload()
  })

  const choices = { city, isLocating, mode, coming, keyword, config }
  const results = { films, cinemas, count, isLoading, error, emptyText }
  return reactive({ ...choices, ...results, restart, chooseMode, chooseComing, retry })
}
